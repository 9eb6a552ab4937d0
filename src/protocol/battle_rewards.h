#pragma once

#include "base/shared_list.h"
#include "protocol/local_app_const.h"
#include "protocol/models/battle.h"
#include "protocol/schema/fwd.h"

#include <functional>
#include <map>
#include <vector>

/// What a battle earns. The client shows it as it grows, and the server pays it in the end.
namespace Quor::BattleRewards {

/// Quantities by item that the first so many stages drop.
std::map<int, int> DropsOfStages(const SharedList<Shared<Server::Models::StageDropItem>>& drops, int stagesCleared);

/// What a party's agents add to the drops of an event chapter.
struct DropBonus {
    int PerMille = 0;
    /// Of the last agent who adds to it.
    LocalAppConst::ChapterBuffType BuffType{};
};

DropBonus FindDropBonus(const MasterData::ChapterBuffs& buffs, int chapterId, const std::vector<int>& partyVeyraIds,
                        const std::function<bool(const MasterData::ChapterBuff&)>& isOpen);

} // namespace Quor::BattleRewards
