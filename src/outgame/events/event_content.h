#pragma once

#include "protocol/models/event.h"
#include "protocol/schema/event_quest_levels.h"

namespace Quor {

/// One event quest with the player's progress in it.
// TODO(outgame/events): the panel that shows it, and the record of a box gacha's panel.
struct EventContent {
    /// The price of the next recovery of a challenge, which rises with the recoveries made.
    int PaymentItemQuantity() const {
        const std::int64_t recoveries = UserEventQuest ? UserEventQuest->ChallengeCountRecovery : 0;
        if (recoveries <= EventQuest->PaymentTimeLimitLower1) {
            return EventQuest->PaymentTimeLimitItemQuantity1;
        }
        if (recoveries <= EventQuest->PaymentTimeLimitLower2) {
            return EventQuest->PaymentTimeLimitItemQuantity2;
        }
        if (recoveries <= EventQuest->PaymentTimeLimitLower3) {
            return EventQuest->PaymentTimeLimitItemQuantity3;
        }
        return EventQuest->PaymentTimeLimitItemQuantity4;
    }

    Shared<Server::Models::EventQuest> EventQuest;
    /// Null when the player has never entered it.
    Shared<Server::Models::UserEventQuest> UserEventQuest;
    std::vector<Shared<Server::Models::UserEventChapter>> UserEventChapter;
    std::vector<MasterData::EventQuestLevel> EventQuestLevelList;
    /// 0 until one is chosen.
    int Level = 0;
};

} // namespace Quor
