/*
 * Fills the dialogs in which a character offers a skill, and turns their clicks into the one
 * answer kept by NpcDialogView. SetParameters first calls Introduce, which drops the previous
 * answer, and then fills the cards and labels. In the angel's dialog the cards themselves are
 * clicked, while the devil and the hermit use buttons, and the hermit's yes must first get past an
 * advertisement or a pass.
 */
#include "battle/hud/encounters/npc_skill_dialogs.h"

#include "battle/buffs/current_player.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "purchases/ads_manager.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/skill_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(NPCAngelDialogView);
REGISTER_COMPONENT(NPCDevilDialogView);
REGISTER_COMPONENT(NPCHermitDialogView);

namespace {

// Without a skill the card is hidden and left unfilled. Callers that answer by buttons leave
// onChosen empty.
void ShowOffer(SkillIconView& card, int skillId, SkillIconView::ClickAction onChosen = {}) {
    card.GetNode()->SetActive(skillId > 0);
    if (skillId > 0) {
        card.RefreshIconWithAction(skillId, std::move(onChosen));
        card.RefreshWeaponCategoryIcon(CurrentPlayer()->GetVeyrasWeaponCategoryList());
    }
}

bool IsSkipAd() {
    return GetDataStore<UserDataStore>()->IsSkipAd();
}

bool HasSeasonPass() {
    return GetDataStore<UserSeasonDataStore>()->IsPurchaseBattlePass();
}

} // namespace

void NPCAngelDialogView::SetParameters(Shared<NPCAngelDialogParameter> param) {
    Introduce(param->NpcId);
    ShowOffer(*_skillIconView, param->SkillId, [this](int, auto) { GiveAnswer(true); });

    const SkillIconOptions healing{
        .IconName = "skill_icon_medical",
        .SkillName = TextManager::Get("medical_name"),
        .Description = TextManager::Get("skill_desc_99999"),
    };
    // Id 0 stands for no skill here, so the card's icon and texts are handed over in the options.
    const auto chooseHealing = [this](int, auto) { GiveAnswer(false); };
    _medicalIconView->RefreshIconWithAction(0, chooseHealing, SkillIconView::TailPosition::Center, healing);
}

void NPCDevilDialogView::Initialize() {
    _receiveButton->OnClick().Subscribe(this, [this] { GiveAnswer(true); });
    _cancelButton->OnClick().Subscribe(this, [this] { GiveAnswer(false); });
}

void NPCDevilDialogView::SetParameters(Shared<NPCDevilDialogParameter> param) {
    Introduce(param->NpcId);
    _payMaxHpText->SetText(TextManager::Format("devil_pay_max_hp_text", param->PayMaxHp));
    ShowOffer(*_skillIconView, param->ReceiveSkillId);
}

void NPCHermitDialogView::Initialize() {
    _watchAdMovieButton->OnClick().Subscribe(this, [this] { AdPlay(); });
    _closeButton->OnClick().Subscribe(this, [this] { GiveAnswer(false); });
}

void NPCHermitDialogView::SetParameters(Shared<NPCHermitDialogParameter> param) {
    Introduce(param->NpcId);
    ShowOffer(*_skillIconView, param->SkillId);

    const bool isFree = IsSkipAd() || HasSeasonPass();
    _adIcon->SetActive(!isFree);
    _adButtonText->SetKey(isFree ? "skip_ad_text" : "watch_ad_movie");
    _adButtonExpositionText->SetText(isFree ? "" : TextManager::Get("season_pass_exposition"));
    // Needed on each opening, because AdPlay leaves the buttons off after a success.
    SetButtonsInteractable(true);
}

void NPCHermitDialogView::SetButtonsInteractable(bool isInteractable) {
    _watchAdMovieButton->Interactable = isInteractable;
    _closeButton->Interactable = isInteractable;
}

Task<> NPCHermitDialogView::AdPlay() {
    // The close button goes off too: GiveAnswer keeps the first answer, so a close during the
    // advertisement would turn the earned skill into a refusal.
    SetButtonsInteractable(false);
    // The season pass counts alone only without the skip-ad right. A player with both goes through
    // WatchOrSkipAd, which asks the server.
    const bool isCoveredBySeason = !IsSkipAd() && HasSeasonPass();
    if (isCoveredBySeason || co_await WatchOrSkipAd(AdsPlace::NPC)) {
        GiveAnswer(true);
    } else {
        SetButtonsInteractable(true);
    }
}

} // namespace Quor
