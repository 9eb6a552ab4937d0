/*
 * Shows the running events one banner at a time, with arrows to step through them. ChackEvent must
 * run first: it fills _eventBannerList and sets _viewIndex, which the arrows then move and from
 * which the banner, the bonus text and the tips are chosen. ShowEventTips is a free function and
 * needs no strip.
 */
#include "outgame/events/event_banner_strip.h"

#include "app/assets/background_sprite_loader.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/resources.h"
#include "masterdata/queries/tables.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/chapter_buffs.h"
#include "rules/queries/terms.h"
#include "rules/text/text_manager.h"
#include "widgets/dialogs/quor_dialog_utility.h"

namespace Quor {

REGISTER_COMPONENT(EventBannerView);
REGISTER_COMPONENT(EventBannerStrip);

namespace {

constexpr double EventChackDelay = 0.1;

} // namespace

void EventBannerView::Show(const MasterData::EventManagement& event) {
    if (event.IsValid()) {
        GameManager::BgLoader().GetBackgroundByResourceImages(_eventBannerImage, event.BannerC());
        _eventBannerTitleText->SetText(TextManager::Get(event.Name()));
    }
}

void EventBannerStrip::OnCreate() {
    _eventBannerButton->OnClick().Subscribe(this, [this] { OnEventBannerButton(); });
    _selectLeftButton->OnClick().Subscribe(this, [this] { ChangeBanner(true); });
    _selectRightButton->OnClick().Subscribe(this, [this] { ChangeBanner(false); });
}

Task<> EventBannerStrip::ChackEvent() {
    co_await Delay(EventChackDelay);
    _eventBannerList = MasterUtility::GetCheckLimitTimeAndCountryEventList();
    // Gives -1 for an empty list, so ShowEvent is called below just when there are events, and the
    // banner button tests for them too.
    _viewIndex = static_cast<int>(_eventBannerList.size()) - 1;
    GetNode()->SetActive(!_eventBannerList.empty());
    _switchingArrowArea->SetActive(_eventBannerList.size() > 1);
    if (!_eventBannerList.empty()) {
        ShowEvent();
    }
}

void EventBannerStrip::ChangeBanner(bool isLeft) {
    const int count = static_cast<int>(_eventBannerList.size());
    // Adding count keeps the sum from going negative: with 3 events, left from 0 gives (0 + 3 - 1)
    // % 3 = 2. The list must not be empty, as the modulo would divide by zero; the arrow area is
    // active for two or more events.
    _viewIndex = (_viewIndex + count + (isLeft ? -1 : 1)) % count;
    ShowEvent();
}

void EventBannerStrip::ShowEvent() {
    _banner->Show(_eventBannerList.at(_viewIndex));
    SetChapterBuff(_eventBannerList.at(_viewIndex).Id());
}

void EventBannerStrip::SetChapterBuff(int eventManagementId) {
    const MasterData::ChapterBuff buff = MasterUtility::GetTable<MasterData::ChapterBuffs>().First(
        &MasterData::ChapterBuff::EventManagementId, eventManagementId);
    // The area is reused from banner to banner, so an event without a bonus has to hide the
    // previous one's.
    _chapterBuffArea->SetActive(buff.IsValid());
    if (buff.IsValid()) {
        _chapterBuffText->SetText(TextManager::Get(buff.Description()));
    }
}

void EventBannerStrip::OnEventBannerButton() const {
    if (!_eventBannerList.empty()) {
        ShowEventTips(LocalAppConst::TriggerHelpScene::Collaboration, _eventBannerList.at(_viewIndex).Id());
    }
}

void ShowEventTips(LocalAppConst::TriggerHelpScene scene, int eventManagementId) {
    std::vector<MasterData::TriggerHelp> tips = MasterUtility::GetTriggerHelperData(scene);
    std::erase_if(tips, [&](const auto& tip) { return tip.EventManagementId() != eventManagementId; });
    if (!tips.empty()) {
        QuorDialogUtility::ShowTipsDialog(std::move(tips));
    }
}

} // namespace Quor
