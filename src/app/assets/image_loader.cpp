/*
 * Keeps one entry per address, shared by the requests for it, so a picture is loaded once while
 * its entry stays cached. LoadImage queues a load for a new address, delivers at once from a
 * finished one, and otherwise leaves the request waiting for Load. Requests stay listed after
 * delivery until they are cut, and ClearUnusedCaches takes an empty list to mean that nobody uses
 * the picture.
 */
#include "app/assets/image_loader.h"

#include "base/log.h"
#include "framework/tasks/task_queue.h"

namespace Quor {

/// One address: its picture, once that is loaded, and who uses it.
struct ImageLoader::CacheData {
    IDisposableAsset<Sprite> Handle;
    std::vector<std::shared_ptr<Request>> Requests;
    /// Labels the load in the queue.
    CancellationSource Label;
};

struct ImageLoader::Request final : Tether {
    void Cut() override {
        Deliver = nullptr;
        if (const std::shared_ptr<CacheData> entry = Entry.lock()) {
            std::erase_if(entry->Requests, [this](const auto& request) { return request.get() == this; });
        }
    }

    void Complete(const Shared<Sprite>& sprite) {
        // Taking the callback out first limits it to one delivery and keeps it alive if it cuts
        // its own request.
        if (const OnComplete deliver = std::exchange(Deliver, nullptr)) {
            deliver(sprite);
        }
    }

    OnComplete Deliver;
    // Weak, because the entry already owns the request.
    std::weak_ptr<CacheData> Entry;
};

ImageLoader::ImageLoader(Ref<TaskQueue> taskQueue, LoadAsync loadAsync)
    : _taskQueue(std::move(taskQueue)), _loadAsync(std::move(loadAsync)) {}

Subscription ImageLoader::LoadImage(Owner owner, const std::string& imagePath, OnComplete onComplete) {
    if (!owner) {
        return {};
    }
    const bool isNew = !_cacheDict.contains(imagePath);
    const Shared<CacheData> entry = isNew ? _cacheDict[imagePath] = MakeShared<CacheData>() : _cacheDict.at(imagePath);

    const auto request = std::make_shared<Request>();
    request->Deliver = std::move(onComplete);
    request->Entry = entry.Pointer();
    entry->Requests.push_back(request);
    owner.Get()->Tie(request);

    if (isNew) {
        _taskQueue->Add(this, [this, imagePath, entry] { return Load(imagePath, entry); }, entry->Label.Token());
    } else if (entry->Handle) {
        request->Complete(entry->Handle->Asset());
    }
    return Subscription(request);
}

Task<> ImageLoader::Load(std::string imagePath, Shared<CacheData> entry) {
    entry->Handle = co_await _loadAsync(imagePath);
    const Shared<Sprite> sprite = entry->Handle->Asset();

    const auto cached = _cacheDict.find(imagePath);
    // Pointers are compared because a request made after a clear may have put a new entry at the
    // same address.
    if (cached == _cacheDict.end() || cached->second != entry) {
        entry->Handle->Dispose(); // The cache was cleared meanwhile.
    } else if (!sprite) {
        _cacheDict.erase(cached); // The next request tries again.
    }
    // Loops over a copy, since a callback may dispose requests, which erases them from the entry's
    // own list.
    for (const std::shared_ptr<Request>& request : std::vector(entry->Requests)) {
        try {
            request->Complete(sprite);
        } catch (const std::exception& error) {
            Log::Error("showing " + imagePath + ": " + error.what());
        }
    }
}

void ImageLoader::ClearUnusedCaches() {
    std::erase_if(_cacheDict, [](const auto& cached) {
        const Shared<CacheData>& entry = cached.second;
        // An entry that is still loading has no handle and stays, even with no requests left.
        const bool isUnused = entry->Handle && entry->Requests.empty();
        if (isUnused) {
            entry->Handle->Dispose();
        }
        return isUnused;
    });
}

void ImageLoader::ClearCacheDict() {
    // The map is emptied first, so a running load finds its entry gone and releases the picture
    // itself.
    for (const auto& [imagePath, entry] : std::exchange(_cacheDict, {})) {
        if (entry->Handle) {
            entry->Handle->Dispose();
        }
        _taskQueue->ClearWaitTasks(entry->Label.Token());
    }
}

} // namespace Quor
