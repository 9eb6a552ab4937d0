/*
 * Follows the respawn links of a character once and stores its successors, so that later questions
 * only walk a stored list. The root itself is left out of its list, so each walk starts from the
 * root separately. A root must be recorded before it is asked about, or the answer is 0.
 */
#include "battle/map/spawning/respawn_table.h"

#include "masterdata/queries/agents.h"
#include "protocol/schema/characters.h"
#include "rules/agents/character_utility.h"

#include <algorithm>

namespace Quor {

void RespawnTable::CheckRespawnData(const MasterData::Character& root) {
    if (IsRoot(root.Id())) {
        return;
    }
    MasterData::Character member = root;
    while (MasterUtility::HasRespawn(member)) {
        member = MasterUtility::GetCharacter(member.RespawnCharacter());
        if (!member.IsValid()) {
            return;
        }
        // The entry is made only after a valid successor turned up, so a character without one
        // does not become a root.
        std::vector<int>& chain = _respawnDict[root.Id()];
        if (member.Id() == root.Id() || std::ranges::count(chain, member.Id()) > 0) {
            return;
        }
        chain.push_back(member.Id());
    }
}

int RespawnTable::GetRespawnCharacterId(int rootId, int characterId) const {
    if (!IsRoot(rootId)) {
        return 0;
    }
    int previous = rootId;
    for (const int member : _respawnDict.at(rootId)) {
        if (previous == characterId) {
            return member;
        }
        previous = member;
    }
    return 0;
}

int RespawnTable::GetRespawnCount(const MasterData::Character& root, int grade, bool isCountHp) const {
    if (!IsRoot(root.Id())) {
        return 0;
    }
    int total = 0;
    int generationSize = 1;
    MasterData::Character member = root;
    for (const int memberId : _respawnDict.at(root.Id())) {
        // Multiplies by the number of the parent, before `member` moves on to the successor. A
        // root that splits into 2, each of which splits into 3, gives 2 + 6 = 8.
        generationSize *= member.RespawnNum();
        member = MasterUtility::GetCharacter(memberId);
        total += generationSize * (isCountHp ? CharacterUtility::GetCharacterHp(member, grade) : 1);
    }
    return total;
}

} // namespace Quor
