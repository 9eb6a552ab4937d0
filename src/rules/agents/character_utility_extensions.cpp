/*
 * Answers whether an owned agent can be raised a grade, and describes the player's abilities. The
 * price checks read the row of the next grade and compare it with the player's gold and item
 * stack; some use the row's price as it is, others pass it through the campaign calculation first.
 * A null agent gives null, false or grade 0, whereas the ability functions need a model that is
 * not null.
 */
#include "base/format.h"
#include "base/numeric.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/constants.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/abilities.h"
#include "protocol/schema/veyra_grades.h"
#include "rules/agents/character_utility.h"
#include "rules/campaign_utility.h"
#include "rules/queries/skills.h"

namespace Quor::UserVeyraExtensions {
namespace {

constexpr auto GradeUpCampaign = CampaignUtility::TargetQuestType::CharacterEnhancement;

// The price of a step is stored on the grade it leads to, so going from 3 to 4 reads row 4.
MasterData::VeyraGrade NextGrade(const Models::UserVeyra& model) {
    return MasterUtility::GetVeyraGrade(WrapToInt(model.Grade + 1));
}

bool HasGold(int price) {
    return GetDataStore<UserDataStore>()->AllGold.Value() >= price;
}

// Without a stack of the item the answer is false, even for a quantity of 0.
bool HasItems(int itemId, int quantity) {
    const auto stack = CharacterUtility::GetUserItemByItemId(itemId);
    return stack && stack->ItemCount >= quantity;
}

} // namespace

// The lookup goes by the id of the player's copy, not by the agent's master id.
Shared<Models::UserVeyra> GetRenew(const Shared<Models::UserVeyra>& model) {
    return model ? CharacterUtility::GetUserVeyraByUserVeyraId(WrapToInt(model->Id)) : nullptr;
}

std::string GetGradeText(const Shared<Models::UserVeyra>& model) {
    return CharacterUtility::GetGradeText(model ? WrapToInt(model->Grade) : 0);
}

bool CanGradeUp(const Shared<Models::UserVeyra>& model) {
    // This check also rules out a null model, so it has to come before `*model` is read below.
    if (!CanGradeUpLevel(model)) {
        return false;
    }
    const MasterData::VeyraGrade price = NextGrade(*model);
    return HasGold(price.Gold()) && HasItems(price.RequireItem(), price.RequireItemQuantity());
}

bool CanGradeUpLevel(const Shared<Models::UserVeyra>& model) {
    return model && model->Grade < CharacterUtility::GetMaxGrade();
}

bool HasGradeUpItem(const Shared<Models::UserVeyra>& model) {
    if (!CanGradeUpLevel(model)) {
        return false;
    }
    const MasterData::VeyraGrade price = NextGrade(*model);
    const int quantity = CampaignUtility::GetCalcMaterialValue(GradeUpCampaign, price.RequireItemQuantity());
    return HasItems(price.RequireItem(), quantity);
}

bool HasGradeUpGold(const Shared<Models::UserVeyra>& model) {
    return model && HasGold(CampaignUtility::GetCalcGoldValue(GradeUpCampaign, NextGrade(*model).Gold()));
}

// With a limit of 10, an agent of grade 5 passes here even when the player's level is 5, while
// `CanGradeUpLevel` refuses it.
bool NotMaxGradeUp(const Shared<Models::UserVeyra>& model) {
    return model && model->Grade < MasterUtility::GetConstInt("veyra_grade_limit");
}

} // namespace Quor::UserVeyraExtensions

namespace Quor::UserAbilityExtensions {

int GetRarity(const Shared<Models::UserAbility>& model) {
    return MasterUtility::GetAbility(WrapToInt(model->AbilityId)).Rarity();
}

std::string GetLevelText(const Shared<Models::UserAbility>& model) {
    // The test for a level above 0 keeps an ability at level 0 from reading "Lv.Max" when its
    // highest level is also 0.
    const bool isMax =
        model->Level > 0 && model->Level >= MasterUtility::GetAbilityMaxLevel(WrapToInt(model->AbilityId));
    return isMax ? "Lv.Max" : Format("Lv.{0}", model->Level);
}

} // namespace Quor::UserAbilityExtensions
