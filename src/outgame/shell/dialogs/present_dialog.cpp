/*
 * Shows a scrolling list of presents on request. The presenter hides its view at start-up and then
 * answers requests by view type; the view hands the rows to its scroll view, and a row view writes
 * the texts of each present.
 */
#include "outgame/shell/dialogs/present_dialog.h"

#include "engine/loop/random.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/text.h"
#include "rules/text/text_manager.h"

namespace Quor {
namespace {

Shared<PresentDialogParameter> SamplePresents() {
    constexpr int Count = 100;
    constexpr int FewestMinutes = 100;
    constexpr int MinutesLimit = 100'000;
    // One reading of the clock serves all 100 rows, so they share a receipt time and expire
    // between 100 minutes and about 69 days after it.
    const DateTime now = DateTime::Now();
    const auto parameter = MakeShared<PresentDialogParameter>();
    for (int id = 1; id <= Count; ++id) {
        parameter->Items.push_back({.Id = id,
                                    .Title = TextManager::GetFixedText("スタミナポーション x 100"),
                                    .Expire = now.AddMinutes(Random::Range(FewestMinutes, MinutesLimit)),
                                    .Receive = now,
                                    .Reason = TextManager::GetFixedText("運営からのプレゼントです。")});
    }
    return parameter;
}

} // namespace

REGISTER_COMPONENT(PresentItemView);
REGISTER_COMPONENT(PresentDialogView);
REGISTER_COMPONENT(PresentDialogPresenter);
REGISTER_COMPONENT_AS("PresentScrollView", Kestrel::InfiniteScrollView<PresentDialogItemData>);

void PresentItemView::Refresh(const PresentDialogItemData& data) {
    constexpr std::string_view DatePattern = "yyyy/MM/dd hh:mm:ss";
    _title->SetText(data.Title);
    _reason->SetText(data.Reason);
    _getAt->SetText(data.Receive.ToString(DatePattern));
    _expireAt->SetText(data.Expire.ToString(DatePattern));
}

void PresentDialogView::SetParameters(Shared<PresentDialogParameter> parameter) {
    _scrollView->Refresh(parameter->Items);
}

void PresentDialogView::PlayOpen() {
    DialogViewBase::PlayOpen();
    _scrollView->GetComponent<ScrollView>()->SetVerticalPosition(1);
}

void PresentDialogPresenter::Initialize() {
    // Open turns requests away while the view is active, so it has to start inactive.
    _view->GetNode()->SetActive(false);
    IsInitialized = true;
}

void PresentDialogPresenter::Open(const std::type_info& viewType, Shared<Kestrel::DialogParameterBase> parameter,
                                  Kestrel::DialogCallback onClick) {
    // A second request while the list is up is dropped together with its callback.
    if (viewType == typeid(PresentDialogView) && !_view->IsActiveAndEnabled()) {
        // Only a null parameter brings the samples; one without items is passed on as it is.
        _view->Open(parameter ? parameter : SamplePresents(), std::move(onClick));
    }
}

void PresentDialogPresenter::Close(const std::type_info& viewType) {
    if (viewType == typeid(PresentDialogView)) {
        _view->Close();
    }
}

} // namespace Quor
