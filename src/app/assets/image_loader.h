#pragma once

#include "app/assets/disposable_asset.h"
#include "engine/reactive/subscription.h"
#include "engine/render/pictures/sprite.h"

#include <functional>
#include <map>
#include <string>

namespace Quor {

class TaskQueue;

/// The cache of pictures by address. Each is loaded once, and only a few at a time.
class ImageLoader final : public Object {
public:
    using OnComplete = std::function<void(Shared<Sprite>)>;
    using LoadAsync = std::function<Task<IDisposableAsset<Sprite>>(std::string)>;

    explicit ImageLoader(Ref<TaskQueue> taskQueue, LoadAsync loadAsync = RemoteAsset<Sprite>::Load);

    /// A cached picture is delivered inside the call, and a failed load delivers an empty one. The picture counts as
    /// used until the request is disposed or its owner goes.
    Subscription LoadImage(Owner owner, const std::string& imagePath, OnComplete onComplete);

    /// Releases the loaded pictures that nobody uses.
    void ClearUnusedCaches();
    /// Releases all, and drops the loads that have not started.
    void ClearCacheDict();

private:
    struct CacheData;
    struct Request;

    Task<> Load(std::string imagePath, Shared<CacheData> entry);

    Ref<TaskQueue> _taskQueue;
    LoadAsync _loadAsync;
    std::map<std::string, Shared<CacheData>> _cacheDict;
};

} // namespace Quor
