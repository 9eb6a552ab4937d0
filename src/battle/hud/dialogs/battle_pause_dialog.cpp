/*
 * Holds the battle still while the player looks over skills, agents and settings, or retreats.
 * `SetParameters` fills the contents from the battle's managers, `OnOpen` stops time, multi-tap
 * and the clear-rank measuring, and `OnClose` gives them back. What one of these two switches off,
 * the other must restore. Retreating asks for confirmation in a second dialog on top and leaves
 * for home only if the battle manager reports success.
 */
#include "battle/hud/dialogs/battle_pause_dialog.h"

#include "app/android_back_key_manager.h"
#include "app/controls/quor_button.h"
#include "app/dialogs/common_dialog.h"
#include "app/dialogs/sound_setting_dialog.h"
#include "app/game_manager.h"
#include "battle/buffs/buff_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/hud/dialogs/game_element_dialog.h"
#include "battle/units/drops/drop_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_manager.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/stages.h"
#include "protocol/schema/skills.h"
#include "rules/queries/skills.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"
#include "widgets/grid_tail.h"
#include "widgets/icons/chara_icon_view.h"
#include "widgets/icons/skill_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(BattlePauseDialogView);

namespace {

using LocalGameConstants::CoinDisplayStates;
using TailPosition = BalloonTipView::TailPosition;

// Passed to `TailInGrid` with the icon's index to choose the balloon's tail.
constexpr int MaxIconCountPerLine = 5;

// Cycles from all to half to minimum and back to all. A value outside these also leads to all, so
// a tap always lands on a known state.
CoinDisplayStates NextCoinState(CoinDisplayStates state) {
    switch (state) {
    case CoinDisplayStates::All:
        return CoinDisplayStates::Half;
    case CoinDisplayStates::Half:
        return CoinDisplayStates::Minimum;
    default:
        return CoinDisplayStates::All;
    }
}

std::string_view CoinCaptionKey(CoinDisplayStates state) {
    switch (state) {
    case CoinDisplayStates::Minimum:
        return "coin_tip_min_text";
    case CoinDisplayStates::Half:
        return "coin_tip_half_text";
    default:
        return "coin_tip_max_text";
    }
}

} // namespace

void BattlePauseDialogView::Initialize() {
    _coinViewButton->OnClick().Subscribe(this, [this] { OnClickCoinButton(); });
    _retreatButton->OnClick().Subscribe(this, [this] { OnClickRetreatButton(); });
    _soundSettingDialogButton->OnClick().Subscribe(this, [] { SoundSettingDialogView::Show(); });

    const MasterData::Chapter chapter = MasterUtility::GetChapter(BattleManager::Instance()->ChapterId);
    // A chapter without clear-rank information has nothing to show, so its button is hidden.
    _rankConditionButton->GetNode()->SetActive(chapter.ClearRankInfoId() > 0);
    _rankConditionButton->OnClick().Subscribe(this, [chapter] { QuorDialogUtility::ShowRankDialog(chapter); });
}

void BattlePauseDialogView::SetParameters(Shared<BattlePauseDialogParameter> param) {
    _coinState = DropManager::LoadCoinDisplayState()->CoinDisplayStates;
    ShowCoinState();
    CreateSkilListContents();
    SetCharacterIcon();
}

Task<> BattlePauseDialogView::OnOpen() {
    // Awaited first, so time stops only once the base class has finished opening.
    co_await QuorDialogViewBase::OnOpen();
    GameManager::StopTimeScale();
    QuorButton::SetMultiTapActive(false);
    Property<bool>& isMeasuring = BattleManager::Instance()->IsClearRankMeasuring;
    // Remembered because the measuring may already have been off; closing must then not turn it
    // on.
    _isMeasure = isMeasuring.Value();
    isMeasuring.Set(false);
}

Task<> BattlePauseDialogView::OnClose() {
    // While the battle's input guard is up, time is left as it is and closing the dialog doesn't
    // restart it.
    if (!BattleManager::Instance()->IsActiveInputGuard()) {
        GameManager::ResetTimeScale();
    }
    // Taps are cut off before the closing is awaited, so no button of the dialog can be hit during
    // it.
    _rootCanvasGroup->BlocksRaycasts = false;
    QuorButton::SetMultiTapActive(true);
    co_await QuorDialogViewBase::OnClose();
    // Comes last, so the time spent closing isn't measured.
    BattleManager::Instance()->IsClearRankMeasuring.Set(_isMeasure);
}

void BattlePauseDialogView::CreateSkilListContents() {
    const Ref<Player> player = PlayerManager::Instance()->GetPlayer();
    const Ref<BuffManager> buffs = player->CurrentBuffManager();
    const int weaponCategory = player->GetCurrentVeyraWeaponCategory();
    // Used extra lives are handed out to the icons in list order. With one used life and two
    // skills that grant one, the first icon to accept it lowers the count to 0, and the second is
    // asked with 0.
    int usedExtraLives = buffs->GetUsedExtraLifeCount();
    int iconCount = 0;

    for (const auto& skill : buffs->SkillInfoList) {
        const Ref<SkillIconView> icon = AddSkillIcon(skill->Id, iconCount++);
        icon->SetAvailableTargetWeapon({weaponCategory});
        icon->SetAvailableTargetWeaponRandomBuff(weaponCategory, skill->Id);
        // Only ever switches an icon off; for a valid buff, the result of the weapon checks above
        // stands.
        if (!skill->IsValidBuff) {
            icon->SetAvailable(false);
        }
        icon->SetAvailableSkillBuffs(skill->Id);
        if (icon->SetAvailableExclalife(usedExtraLives, skill->Id)) {
            --usedExtraLives;
        }
    }
    _noSkillsText->SetActive(iconCount == 0);
}

// `index` is the icon's place in the grid, counted from 0, and `skillId` is what it shows. The
// description is looked up only when the icon asks for it, and the balloon is placed where the
// icon is at that moment.
Ref<SkillIconView> BattlePauseDialogView::AddSkillIcon(int skillId, int index) {
    const Ref<SkillIconView> icon = CloneWhileOpen(_skillIconOrigin, _skillIconContetArea);
    const auto describe = [this, node = icon->GetNode()](int id, TailPosition tail) {
        const std::string description = TextManager::Get(MasterUtility::GetSkill(id).Description());
        _balloonTip->Show(description, node->Position(), _balloonRelativePosition, tail);
    };
    icon->GetNode()->SetActive(true);
    icon->RefreshIconWithAction(skillId, describe, TailInGrid(index, MaxIconCountPerLine));
    icon->HideName();
    return icon;
}

void BattlePauseDialogView::SetCharacterIcon() {
    const Ref<BattleManager> battle = BattleManager::Instance();
    // A copy, so joining the two lists leaves the battle's own list alone. Strong and ordinary
    // weaknesses are marked alike from here on.
    std::vector<std::int64_t> weaknesses = battle->StageHyperWeakAttributeList;
    weaknesses.insert(weaknesses.end(), battle->StageWeakAttributeList.begin(), battle->StageWeakAttributeList.end());
    ShowAgentElements(_charaIconViews, PlayerManager::Instance()->GetPlayer()->UnitList(), weaknesses);
}

void BattlePauseDialogView::ShowCoinState() {
    _coinTipText->SetText(TextManager::Get(CoinCaptionKey(_coinState)));
}

void BattlePauseDialogView::OnClickCoinButton() {
    _coinState = NextCoinState(_coinState);
    // Saved on every tap, so the next opening of the dialog loads the same choice.
    DropManager::Instance()->SaveCoinDisplayState(Share(LocalSettingData{.CoinDisplayStates = _coinState}));
    ShowCoinState();
}

Task<> BattlePauseDialogView::OnClickRetreatButton() {
    const CommonDialog::Holder question = co_await CommonDialog::OpenConfirmDialog(
        TextManager::Get("pause_dialog_title_text"), TextManager::Get("pause_dialog_message_text"), {},
        TextManager::Get("common_dialog_positive_button_text"), TextManager::Get("common_dialog_negative_button_text"),
        Size::Small);
    // A refusal closes only the question; the pause dialog stays open and the battle stays
    // stopped.
    if (!co_await question->OnAnswer()) {
        co_await question->Close();
        co_return;
    }
    // The question stays on screen until the retreat and the unlock dialog are done, which keeps
    // it in front while they are awaited.
    const bool hasRetreated = co_await BattleManager::Instance()->RetreatBattle();
    co_await GameManager::ShowUnlockEquipDialog();
    co_await question->Close();
    // After a failed retreat the dialog stays usable and the player can try again. After a
    // successful one, the back key and the buttons are disabled before leaving, so nothing can act
    // on a battle that is over.
    if (hasRetreated) {
        AndroidBackKeyManager::ClearBackKeyAction();
        _rootCanvasGroup->Interactable = false;
        BattleManager::Instance()->GoToHome();
    }
}

} // namespace Quor
