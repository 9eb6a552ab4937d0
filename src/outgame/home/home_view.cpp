/*
 * Draws the home tab: the chapter, the mode, the party's figures, the badges and the two tutorials
 * that point at a button. Initialize prepares the figures and makes a hidden copy of each tutorial
 * button on the mask. A tutorial then shows the mask and the copy, keeps the copy aligned with its
 * original each frame, and waits until the user's record holds the tutorial's id. Loading the
 * figures is held back while the pager moves, through a flag that StartMoveScroll and
 * FinishMoveScroll set.
 */
#include "outgame/home/home_view.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "app/touch/tap_effect_manager.h"
#include "engine/reactive/streams.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/events.h"
#include "masterdata/queries/stages.h"
#include "outgame/home/season_gauge_view.h"
#include "outgame/shell/footer/footer_model.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/reply_stores.h"
#include "persistence/stores/user_data_store.h"
#include "protocol/schema/chapter_buffs.h"
#include "protocol/schema/chapters.h"
#include "protocol/schema/event_managements.h"
#include "purchases/purchaser_manager.h"
#include "rules/queries/player_chapters.h"
#include "rules/queries/terms.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/characters/character_texture_view.h"
#include "widgets/icons/element_icon_view.h"
#include "widgets/tutorial_grayscale_mask.h"

#include <algorithm>

namespace Quor {
namespace {

bool IsEventBuffInForce() {
    const auto buffs = MasterUtility::GetChapterBuffs();
    // An open event is not enough: at least one buff must carry its id.
    return std::ranges::any_of(MasterUtility::GetCheckLimitTimeAndCountryEventList(), [&](const auto& event) {
        return std::ranges::count(buffs, event.Id(), &MasterData::ChapterBuff::EventManagementId) > 0;
    });
}

bool IsCampaignInForce() {
    const DateTime now = ServerClock().ReplyTime();
    return std::ranges::any_of(GetDataStore<CampaignListDataStore>()->List, [&](const auto& campaign) {
        // A missing start or end leaves that side open, and both limits are inclusive. With no
        // start and an end at 12:00, a campaign still counts at 12:00 exactly.
        return (!campaign->StartAt || *campaign->StartAt <= now) && (!campaign->EndAt || now <= *campaign->EndAt);
    });
}

/// Keeps a copy over its original, with the same badges.
void KeepAlike(Ref<Button> original, Ref<Button> copy) {
    // Goes through screen coordinates because the two buttons have different parents, so their
    // local positions do not match.
    copy->GetRect()->SetScreenPosition(original->GetRect()->ScreenRect().Center());
    const std::vector<Node*>& parts = original->GetNode()->Children();
    for (std::size_t i = 0; i < parts.size(); ++i) {
        // Children are paired by index, which works because the copy was cloned from the original.
        // If the original gains a child afterwards, `at` throws.
        copy->GetNode()->Children().at(i)->SetActive(parts[i]->IsActiveSelf());
    }
}

} // namespace

REGISTER_COMPONENT(HomeView);

void HomeView::Initialize() {
    _initializing.Begin();
    _characterTexture1->Initialize();
    _characterTexture2->Initialize();
    TapEffectManager::Instance()->Initialize();
    BonusIconEvent.Subscribe(this, [this] { SetConstantSkill(); });
    PurchaserManager::Instance()->IsStoreBusy.Subscribe(this, [this](bool isBusy) { SetPurchaseMask(isBusy); });

    // Decided once, here. While the bonus is locked no copy is made, so CloneButton stays empty
    // and its users must check for that.
    if (GetDataStore<UserDataStore>()->IsUnlockTimeBonus()) {
        CloneButton = CopyOverMask(TimeBonusButton);
    } else {
        TimeBonusButton->GetNode()->SetActive(false);
    }
    AchievementCloneButton = CopyOverMask(AchievementButton);
}

void HomeView::ShowChapter(const MasterData::Chapter& chapter) {
    _homeChapterTitleText->SetText(ChapterExtensions::GetChapterName(chapter));
    _actionPointText->SetText(ChapterExtensions::GetRequireApText(chapter));
    _campaignTextObject->SetActive(CampaignUtility::IsHoldStaminaCampaign(chapter));
    // The exchange stores the new id and compares the old one. The first chapter, say 12, differs
    // from the initial 0 and loads its pictures; showing 12 again refreshes only the texts above.
    if (std::exchange(_picturedChapterId, chapter.Id()) != chapter.Id()) {
        GameManager::IconLoader().LoadChapterIcon(_chapterImage, chapter.IconModel());
        GameManager::IconLoader().LoadBackgroundChapterImage(_backgroundChapterImage, chapter.IconModel());
        _elementView->SetStageElementIcon(MasterUtility::GetStageAttributeFromChapter(chapter.Id()));
    }
}

void HomeView::ShowMode(bool isHardMode) {
    _modeSelectButtonText->SetText(TextManager::Get(isHardMode ? "hard_mode_button_text" : "normal_mode_button_text"));
    _modeSelectButtonImage->LoadSprite(isHardMode ? _hardModeButtonSprite : _normalModeButtonSprite);
    // Both backgrounds stay in place and only their opacity is switched.
    _normalModeHomeBg->Alpha = isHardMode ? 0 : 1;
    _hardModeHomeBg->Alpha = isHardMode ? 1 : 0;
    for (const Ref<Image>& line : _lineList) {
        line->SetColor(isHardMode ? _hardLineColor : _normalLineColor);
    }
}

Task<> HomeView::SetDeckUI(bool isShowEffect) {
    // A figure load asked for during a scroll waits here until FinishMoveScroll is called.
    co_await WaitWhile([this] { return _isMoving; });
    for (int order = 1; const Ref<CharacterTextureView>& preview : {_characterTexture1, _characterTexture2}) {
        // The order goes up before the empty check, so an empty first place does not move the
        // second figure forward: places 1 and 2 always belong to the first and second preview.
        const int veyraId = GetDataStore<UserPartyDataStore>()->GetVeyraIdByOrder(order++);
        if (veyraId < 1) {
            preview->Hide();
            continue;
        }
        // Awaited so that a figure is shown only once loaded; the second starts loading after the
        // first is done.
        co_await preview->LoadCharacter(veyraId, false, isShowEffect);
        preview->Show();
    }
}

void HomeView::ShowCharacterView() {
    _characterTexture1->Show();
    if (GetDataStore<UserPartyDataStore>()->Data->UserVeyraId2 > 0) {
        _characterTexture2->Show();
    }
}

void HomeView::HideCharacterView() {
    _characterTexture1->Hide();
    _characterTexture2->Hide();
}

void HomeView::SetBadgeTimeBonus(int badgeType) {
    // The threshold comes from the master data. If it were 2, badge type 1 would hide the notice
    // and 2 or more would show it.
    _timeBonusNoticeObject->SetActive(badgeType >= MasterUtility::GetConstInt("time_bounus_badgeType"));
}

void HomeView::SetPurchaseBonus(bool isActive) {
    PurchaseBonusCampaignButton->GetNode()->SetActive(isActive);
}

void HomeView::SetBeginnerAchievementIcon(bool isActive) {
    BeginnerAchievementButton->GetNode()->SetActive(isActive);
}

void HomeView::SetEventShopButton(bool isActive) {
    EventShopButton->GetNode()->SetActive(isActive);
}

void HomeView::SetConstantSkill() {
    const bool hasPass =
        GetDataStore<UserSeasonDataStore>()->IsPurchaseBattlePass() || GetDataStore<UserDataStore>()->IsSkipAd();
    // Any one of these is enough. The store's skip-ad state counts as a pass here.
    SeasonMerit->GetNode()->SetActive(hasPass || IsEventBuffInForce() || IsCampaignInForce());
}

bool HomeView::IsTutorialDone(TriggerTutorial tutorial) {
    return std::ranges::count(GetDataStore<UserDataStore>()->TriggerTutorialIds, tutorial) > 0;
}

Task<> HomeView::PlayTimeBonusTutorial(bool isActive) {
    if (!CloneButton) {
        co_return;
    }
    if (!isActive) {
        // Ends pointing without waiting. The wait begun by the call with true goes on until the
        // record holds the id.
        StopPointing(CloneButton);
    } else if (!IsTutorialDone(TimeBonusTutorial)) {
        co_await PointAt(TimeBonusButton, CloneButton, TimeBonusTutorial, TextManager::GetUiText("TimeBonusMaskText"));
    }
}

Task<bool> HomeView::AchivementTutorial(bool isActive) {
    if (!isActive) {
        StopPointing(AchievementCloneButton);
    }
    if (!isActive || IsTutorialDone(AchievementTutorial)) {
        co_return false;
    }
    // The home tab must be in front before the mask goes up, since the button pointed at lies on
    // it.
    FindComponent<FooterModel>()->SelectHome();
    co_await PointAt(AchievementButton, AchievementCloneButton, AchievementTutorial,
                     TextManager::Get("home_beginners_tutorial"));
    // Reached only after the tutorial has been recorded, so the caller learns both that it ran and
    // that it is over.
    co_return true;
}

Ref<Button> HomeView::CopyOverMask(Ref<Button> original) {
    // Placed under the mask's node so that it can be drawn and tapped there while the original is
    // covered. It stays inactive until PointAt needs it.
    const Ref<Button> copy = Clone(original, _tutorialMask);
    copy->GetNode()->Name += "Copy";
    copy->GetNode()->SetActive(false);
    return copy;
}

Task<> HomeView::PointAt(Ref<Button> original, Ref<Button> copy, TriggerTutorial tutorial, std::string message) {
    _messageBox->SetText(std::move(message));
    _tutorialMask->SetActive(true);
    _tutorialMask->GetComponent<TutorialGrayscaleMask>()->SetMaskData(copy->GetComponent<RectTransform>());
    copy->GetNode()->SetActive(true);
    // Runs at once and then every frame, as the original may move or change its badges while the
    // mask is up. The subscription is made on the copy, which StopPointing destroys.
    Streams::NowAndEveryFrame().Subscribe(copy, [=] { KeepAlike(original, copy); });
    // The wait depends on the user's record, not on the mask, so it lasts beyond StopPointing
    // until the id is there.
    co_await WaitUntil([tutorial] { return IsTutorialDone(tutorial); });
}

void HomeView::StopPointing(Ref<Button> copy) {
    _tutorialMask->SetActive(false);
    // The copy is destroyed, not hidden, so each copy serves for a single showing.
    copy->GetNode()->Destroy();
}

} // namespace Quor
