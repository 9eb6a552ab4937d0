/*
 * Loads the clips of a label into one list and plays short sounds from it, found by name or by
 * place in the list. Load sets up the three fixed sources, then AudioLoad keeps each clip together
 * with the handle it came from. Play puts requests into a queue that Update empties over the
 * following frames, and both sound a clip through PlayNow. Releasing a handle leaves its clips in
 * the list; the next Load clears them out.
 */
#include "sound/sound_player.h"

#include "engine/assets/content.h"
#include "framework/assets/remote_asset_utility.h"

#include <algorithm>

namespace Quor {
namespace {

using Kestrel::RemoteAssetUtility;

// The entry that has already sounded counts too, so a burst within one frame leaves at most nine
// waiting.
constexpr std::size_t MaxQueue = 10;
constexpr int DelayFrame = 1;

} // namespace

REGISTER_COMPONENT(SoundPlayer);

Task<> SoundPlayer::Load(std::string soundDataPath, AudioGroup group, bool isLoop) {
    for (const Ref<AudioSource>& source : {_audioSource, _audioSourceChangeVolume, _audioSourceChangeVolumeMax}) {
        source->SetGroup(group);
        source->SetLoop(isLoop);
    }
    // Without this, HasClip would still find a clip whose handle was released, and AudioLoad would
    // not add its reloaded copy.
    std::erase_if(_clips, [](const LoadedClip& loaded) { return !loaded.Handle.IsValid(); });
    co_await AudioLoad(std::move(soundDataPath));
    // Not reached when AudioLoad throws, so a failed first load leaves the flag false.
    IsInitialized = true;
}

Task<> SoundPlayer::AudioLoad(std::string soundDataPath) {
    // The handle may have been released behind this player's back, by `RemoteAssetUtility::ReleaseAll`.
    if (_loadHandle[soundDataPath].IsValid()) {
        co_return;
    }
    const auto handle = RemoteAssetUtility::GetAssetHandle<AudioClip>(soundDataPath, [](const Shared<AudioClip>&) {});
    const std::vector<Shared<AudioClip>> clips = co_await handle;
    // The label's handle has not been stored yet, so the next call gets past the check above and
    // tries again.
    if (handle.Status() == Kestrel::LoadStatus::Failed && handle.IsValid()) {
        RemoteAssetUtility::ReleaseHandle(handle);
        throw ContentError("the sounds of \"" + soundDataPath + "\" could not be loaded");
    }
    for (const Shared<AudioClip>& clip : clips) {
        // The first of a name stays, unless a bundle has brought it under the name of one that ships.
        std::erase_if(_clips, [&](const LoadedClip& loaded) {
            return clip->IsShipped() && !loaded.Clip->IsShipped() && loaded.Clip->Name() == clip->Name();
        });
        // The name is still taken here when the clip in the list ships, or when neither of the two
        // does.
        if (!HasClip(clip->Name())) {
            _clips.push_back({clip, handle});
        }
    }
    _loadHandle[soundDataPath] = handle;
}

void SoundPlayer::ReleaseHandle(const std::string& soundDataPath) {
    // An unknown label gives an empty node, and nothing is released.
    if (const auto entry = _loadHandle.extract(soundDataPath)) {
        RemoteAssetUtility::ReleaseHandle(entry.mapped());
    }
}

void SoundPlayer::ReleaseAllHandle() {
    // The map is emptied before the first release, so no released handle stays in it.
    for (const auto& [label, handle] : std::exchange(_loadHandle, {})) {
        RemoteAssetUtility::ReleaseHandle(handle);
    }
}

std::vector<Shared<AudioClip>> SoundPlayer::GetAudioClipList() const {
    std::vector<Shared<AudioClip>> clips;
    for (const LoadedClip& loaded : _clips) {
        clips.push_back(loaded.Clip);
    }
    return clips;
}

Shared<AudioClip> SoundPlayer::FindClip(std::string_view name) const {
    const auto found =
        std::ranges::find_if(_clips, [&](const LoadedClip& loaded) { return loaded.Clip->Name() == name; });
    return found != _clips.end() ? found->Clip : nullptr;
}

std::string_view SoundPlayer::NameAt(int index) const {
    // An index outside the list gives an empty name instead of reading past the end.
    return index >= 0 && index < std::ssize(_clips) ? _clips[index].Clip->Name() : std::string_view();
}

void SoundPlayer::Play(int index, float volume) {
    Play(NameAt(index), volume);
}

void SoundPlayer::Play(std::string_view name, float volume) {
    // Counted before the name is looked up; a request beyond the limit is dropped, not delayed.
    if (_queue.size() >= MaxQueue) {
        return;
    }
    const AudioInfo info{.Clip = FindClip(name), .Volume = volume, .IsDone = _queue.empty()};
    if (!info.Clip) {
        return;
    }
    // The first of a burst sounds at once, and stands in the queue only to make the others wait.
    if (info.IsDone) {
        PlayNow(info);
    }
    _queue.push_back(info);
}

int SoundPlayer::WaitingCount() const {
    // Three sounds requested in one frame on an empty queue give 2, as the first has sounded
    // already.
    return static_cast<int>(std::ranges::count(_queue, false, &AudioInfo::IsDone));
}

void SoundPlayer::Update() {
    // The entry that sounded at once has now held the others back and can go.
    if (!_queue.empty() && _queue.front().IsDone) {
        _queue.pop_front();
    }
    // Only the front entry counts frames. With a DelayFrame of 1 it reaches 1 in one Update and 2
    // in the next, where it sounds, so the waiting entries follow one another two updates apart.
    if (!_queue.empty() && ++_queue.front().FrameCount > DelayFrame) {
        PlayNow(_queue.front());
        _queue.pop_front();
    }
}

void SoundPlayer::PlayNow(const AudioInfo& info) {
    // The main source already has the channel's volume. Other volumes go to a separate source, so
    // that the music on the main one keeps its level: a request of 0.5 on a channel at 0.5 sets
    // 0.25 there.
    if (info.Volume == 1) {
        _audioSource->PlayOneShot(info.Clip);
        return;
    }
    const Ref<AudioSource> source = info.Volume < 1 ? _audioSourceChangeVolume : _audioSourceChangeVolumeMax;
    source->SetVolume(info.Volume * _volume);
    source->PlayOneShot(info.Clip);
}

} // namespace Quor
