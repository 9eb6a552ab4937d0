#pragma once

#include "protocol/schema/fwd.h"

#include <map>
#include <vector>

namespace Quor {

/// The chains along which the enemies of a stage split into others. A chain ends where it would repeat a character.
class RespawnTable {
public:
    void Clear() { _respawnDict.clear(); }
    /// Records the chain that starts at this character.
    void CheckRespawnData(const MasterData::Character& root);

    bool IsRoot(int characterId) const { return _respawnDict.contains(characterId); }
    /// What follows the character in the chain of `rootId`, or 0.
    int GetRespawnCharacterId(int rootId, int characterId) const;
    /// How many enemies come of the root in all, or else their hit points at that grade.
    int GetRespawnCount(const MasterData::Character& root, int grade, bool isCountHp) const;

private:
    /// The characters that follow each root, in order.
    std::map<int, std::vector<int>> _respawnDict;
};

} // namespace Quor
