/*
 * Adds up what a battle's cleared stages drop, and the bonus that a party brings to a chapter's
 * drops.
 */
#include "protocol/battle_rewards.h"

#include "base/text.h"
#include "protocol/schema/chapter_buffs.h"

#include <algorithm>

namespace Quor::BattleRewards {

using MasterData::ChapterBuff;

std::map<int, int> DropsOfStages(const SharedList<Shared<Server::Models::StageDropItem>>& drops, int stagesCleared) {
    std::map<int, int> totals;
    for (const auto& drop : drops) {
        if (drop->StageNumber <= stagesCleared) {
            // Drops of the same item add up. With 2 of an item at stage 1 and 5 at stage 3, two
            // cleared stages give 2.
            totals[drop->ItemId] += drop->ItemCount;
        }
    }
    return totals;
}

DropBonus FindDropBonus(const MasterData::ChapterBuffs& buffs, int chapterId, const std::vector<int>& partyVeyraIds,
                        const std::function<bool(const ChapterBuff&)>& isOpen) {
    DropBonus bonus;
    const auto running =
        buffs.Where([&](const ChapterBuff& buff) { return buff.ChapterId() == chapterId && isOpen(buff); });
    for (const int veyraId : partyVeyraIds) {
        for (const ChapterBuff& buff : running) {
            // Compares whole ids, so that 12 does not match 112. An id listed twice in one row
            // counts once, but each matching row adds its value: 100 and 50 give 150.
            if (std::ranges::count(Split(buff.VeyraIds(), ';'), std::to_string(veyraId)) > 0) {
                bonus.PerMille += buff.BuffValue();
                bonus.BuffType = buff.BuffType();
            }
        }
    }
    return bonus;
}

} // namespace Quor::BattleRewards
