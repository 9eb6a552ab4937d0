#include "masterdata/queries/agents.h"

#include "base/text.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/tables.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/character_levels.h"
#include "protocol/schema/characters.h"
#include "protocol/schema/items.h"
#include "protocol/schema/shop_items.h"
#include "protocol/schema/veyra_grades.h"
#include "protocol/schema/veyra_growths.h"
#include "protocol/schema/veyras.h"

namespace Quor::MasterUtility {

using namespace MasterData;

Veyra GetVeyra(int id) {
    return GetTable<Veyras>().Find(id);
}

Veyra GetVeyraByCharacterId(int characterId) {
    return GetTable<Veyras>().First(&Veyra::CharacterId, characterId);
}

Veyra GetVeyraForRequirePriceValue(int value) {
    return GetTable<Veyras>().First(&Veyra::RequirePriceValue, value);
}

std::vector<int> GetShopPackIdsByVeyra(const Veyra& veyra) {
    std::vector<int> ids;
    if (const std::string list = veyra.ShopPackIds(); !list.empty()) {
        for (const std::string& piece : Split(list, ';')) {
            ids.push_back(ParseInt(piece));
        }
    }
    return ids;
}

Veyra GetVeyraByShopItems(const std::vector<ShopItem>& shopItems) {
    for (const ShopItem& shopItem : shopItems) {
        const Item item = GetItem(shopItem.ItemId());
        if (item.Category() != LocalAppConst::ItemCategory::VeyraId) {
            continue;
        }
        if (const Veyra veyra = GetVeyra(item.Value1()); veyra.IsValid()) {
            return veyra;
        }
    }
    return {};
}

int GetVeyraTimeBonus(int id, int veyraLevel) {
    const Veyra veyra = GetVeyra(id);
    if (!veyra.IsValid()) {
        return 0;
    }
    const auto isWanted = [&](const VeyraGrowth& growth) {
        return growth.GroupId() == veyra.TimeBonusGradeGrowth() && growth.Level() == veyraLevel;
    };
    return GetTable<VeyraGrowths>().First(isWanted).Value();
}

VeyraGrade GetVeyraGrade(int grade) {
    return GetTable<VeyraGrades>().First(&VeyraGrade::Grade, grade);
}

Character GetCharacter(int id) {
    return GetTable<Characters>().Find(id);
}

Character GetCharacterByVeyraId(int veyraId) {
    const Veyra veyra = GetVeyra(veyraId);
    return veyra.IsValid() ? GetCharacter(veyra.CharacterId()) : Character();
}

CharacterLevel GetCharacterLevel(int id) {
    return GetTable<CharacterLevels>().Find(id);
}

int GetCharacterLevelExp(int id) {
    return GetCharacterLevel(id).Exp();
}

bool HasRespawn(const Character& character) {
    return character.RespawnCharacter() > 0 && character.RespawnNum() > 0;
}

} // namespace Quor::MasterUtility
