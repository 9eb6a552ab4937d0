/*
 * Declares lookups for Veyra and character rows, which callers receive by value. Ids, price values
 * and levels are passed as plain ints, so the compiler cannot catch one handed over in place of
 * another.
 */
#pragma once

#include "protocol/schema/fwd.h"

#include <vector>

namespace Quor::MasterUtility {

MasterData::Veyra GetVeyra(int id);
MasterData::Veyra GetVeyraByCharacterId(int characterId);
MasterData::Veyra GetVeyraForRequirePriceValue(int value);
/// Throws `FormatError` for a malformed list.
std::vector<int> GetShopPackIdsByVeyra(const MasterData::Veyra& veyra);
MasterData::Veyra GetVeyraByShopItems(const std::vector<MasterData::ShopItem>& shopItems);
int GetVeyraTimeBonus(int id, int veyraLevel);
MasterData::VeyraGrade GetVeyraGrade(int grade);
MasterData::Character GetCharacter(int id);
MasterData::Character GetCharacterByVeyraId(int veyraId);
MasterData::CharacterLevel GetCharacterLevel(int id);
int GetCharacterLevelExp(int id);
// Expects a row the caller has already fetched, not an id.
bool HasRespawn(const MasterData::Character& character);

} // namespace Quor::MasterUtility
