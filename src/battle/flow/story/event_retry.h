#pragma once

#include "engine/engine.h"

namespace Quor {

class BattlePresenter;
struct EventContent;

/// After a won event battle: announces the next level, and offers to play the chapter again at once.
class EventRetry final : public Object {
public:
    EventRetry(Ref<BattlePresenter> presenter, int chapterId) : _presenter(presenter), _chapterId(chapterId) {}

    /// Writes the retry record, and is true when that leads to another battle. Does nothing after a normal chapter.
    Task<bool> ShowEventDialog(bool isKillHiddenBoss);

private:
    Task<> AnnounceNextLevel(bool isKillHiddenBoss);
    /// Refreshes the event list. Null when that fails or no event holds the chapter.
    Task<Shared<EventContent>> FetchEvent();

    /// Whether a challenge is left or can still be recovered.
    Task<bool> RetoryChapter();
    /// Sees to a challenge and to the action points.
    Task<bool> ChackRetoryChapter();
    Task<bool> RetryEvent();
    Task<bool> ChackStamina();

    Task<bool> EventCountRecovery(Shared<EventContent> eventContent);
    Task<> AttemptRecovery(Shared<EventContent> eventContent, bool isByAdvertisement);
    Task<bool> ADShowRecoverEventChallengeCount(int eventId);
    Task<bool> ItemRecoverEventChallengeCount(Shared<EventContent> eventContent);

    Ref<BattlePresenter> _presenter;
    int _chapterId;
    bool _isRecoveryProcess = false;
    bool _isRecovered = false;
};

} // namespace Quor
