/*
 * Keeps the home tab in step with the running events: it stores the current event list, fetches
 * banners for the footer and handles the end of an event. UpdateCurrentEventManagement has to run
 * before EventBanner, which walks the list it stored. Leaving an ended event shows one dialog and
 * then returns to the title scene.
 */
#include "outgame/home/home_presenter.h"

#include "app/dialogs/common_dialog.h"
#include "app/game_manager.h"
#include "engine/render/pictures/sprite.h"
#include "engine/scene/lookup.h"
#include "masterdata/queries/constants.h"
#include "network/web_address.h"
#include "outgame/events/event_presenter.h"
#include "outgame/events/event_view.h"
#include "outgame/home/home_model.h"
#include "outgame/shell/footer/footer_presenter.h"
#include "platform/http/http.h"
#include "rules/queries/terms.h"
#include "rules/text/text_manager.h"

namespace Quor {
namespace {

constexpr const char* BannerURLBack = "?version=1";

/// A picture that cannot be fetched leaves the earlier one.
Task<Shared<Sprite>> SetBannaer(std::string name, Shared<Sprite> earlier) {
    const std::string folder = WebAddress::Resolve(MasterUtility::GetConstString("event_banner_url"));
    Http::Response response = co_await Http::Get(folder + "/" + name + BannerURLBack);
    // A failed request and a body that does not decode both end as null, so one test below covers
    // the two.
    const Shared<Sprite> banner = response.Failed() ? nullptr : Sprite::Decode(std::move(response.Body), name);
    co_return banner ? banner : earlier;
}

} // namespace

void HomePresenter::UpdateCurrentEventManagement() {
    CurrentEventManagement = MasterUtility::GetCheckLimitTimeAndCountryEventList();
}

Task<> HomePresenter::EventBanner() {
    const auto cache = CacheObjectManager::Instance();
    const Ref<FooterView> footer = FindComponent<FooterView>(Inactive::Include);
    for (const MasterData::EventManagement& event : CurrentEventManagement) {
        // All events write to the same two cached pictures, so the last one whose picture loads
        // wins. If the first of two events loads and the second fails, the first one's picture
        // stays.
        cache->ShopBanner = co_await SetBannaer(event.BannerA(), cache->ShopBanner);
        cache->EventBanner = co_await SetBannaer(event.BannerB(), cache->EventBanner);
        footer->SetEventFrame(true);
    }
    footer->SetCacheBanner();
    // Has the final word on the frame: with no events the loop never ran, and this turns the frame
    // off.
    footer->SetEventFrame(!CurrentEventManagement.empty());
}

Task<> HomePresenter::IsEndEventPanel() {
    co_await FindComponent<EventView>()->EndEventPanel();
    // Raised only after the panel has finished ending, so whoever reads it does not act too early.
    IsSetEvent = true;
}

Task<> HomePresenter::EventBind() {
    // The exchange sets the flag and gives its old value, so only the first call gets through.
    // Repeated calls while the dialog is open do nothing, which prevents a second dialog or scene
    // change.
    if (!std::exchange(_isShowEventLeving, true)) {
        co_await ShowEventLeavingDialog();
        GameManager::ChangeScene(SceneName::Title);
    }
}

Task<> HomePresenter::ShowEventLeavingDialog() {
    const auto parameter = Share(CommonDialogParameter{
        .Title = TextManager::Get("event_leaving_dialog_title_text"),
        .Message = TextManager::Get("event_leaving_dialog_body_text"),
        .PositiveButtonText = TextManager::GetUiText("YesButtonText"),
    });
    return CustomDialog<CommonDialogView>::Show(parameter, &CommonDialogView::OnClickPositiveButton);
}

void HomePresenter::EventUpdateContent() {
    // The events tab may be absent, in which case there is nothing to refresh.
    if (const auto events = FindComponent<EventPresenter>()) {
        events->UpdateContent();
    }
}

Task<bool> HomePresenter::EventCountRecoveryDialogDisp(Shared<EventContent> eventContent) {
    return _model->EventCountRecovery(eventContent);
}

} // namespace Quor
