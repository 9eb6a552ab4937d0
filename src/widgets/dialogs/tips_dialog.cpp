/*
 * Lays tips out as pages in a snapping scroll view, with arrows, a page count and optional buttons
 * that lead elsewhere. Initialize wires the parts that stay the same; SetParameters builds the
 * pages and binds the callbacks of one opening. The scroll view's index drives the arrows and the
 * count.
 */
#include "widgets/dialogs/tips_dialog.h"

#include "app/scroll/snap_scroll_rect.h"
#include "base/format.h"
#include "engine/loop/random.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "widgets/dialogs/tips_image.h"

namespace Quor {
namespace {

/// Of all tips together, whatever a table says. Each is a download too.
constexpr int MostPages = 100;

} // namespace

REGISTER_COMPONENT(TipsDialogView);

void TipsDialogView::Initialize() {
    _pagerArrowLeft->OnClick().Subscribe(this, [this] { _snapScrollRect->MovePrev(); });
    _pagerArrowRight->OnClick().Subscribe(this, [this] { _snapScrollRect->MoveNext(); });
    _snapScrollRect->Index().Subscribe(this, [this](int page) { DispPage(page); });
}

void TipsDialogView::SetParameters(Shared<TipsDialogParameter> param) {
    // Set first, because the scroll setup and DispPage below depend on it.
    _maxPage = CreatePages();
    _comicListPager->SetActive(_maxPage > 1);
    _snapScrollRect->Setup(_maxPage);
    _snapScrollRect->FlickEnable = _maxPage > 1;
    _snapScrollRect->MoveAt(0, /*isFlash=*/true);
    // Drawn directly too, so the count and arrows are right even if moving to page 0 reports no
    // change of index.
    DispPage(0);

    _goToArea->SetActive(param->ShopButtonCallBack || param->EquipButtonCallBack || param->EventButtonCallBack);
    BindGoToButton(_shopGoToButton, param->ShopButtonCallBack);
    BindGoToButton(_equipGoToButton, param->EquipButtonCallBack);
    BindGoToButton(_eventGoToButton, param->EventButtonCallBack);
    if (param->FaidinAction) {
        param->FaidinAction();
    }
}

int TipsDialogView::CreatePages() {
    const auto addPage = [this] { return CloneWhileOpen(_pageContentOrigin, _tipsContentArea); };
    if (_param->IsShowRandom) {
        // Shows a single page from the first tip, so the list must not be empty: at() throws if it
        // is. The max keeps the range from being empty for a tip with no pages.
        const MasterData::TriggerHelp& tip = _param->TriggerHelpList.at(0);
        addPage()->SetData(tip, Random::Cosmetic().Range(0, std::max(tip.Pages(), 1)), /*lookIndex=*/0);
        return 1;
    }
    int count = 0;
    for (const MasterData::TriggerHelp& tip : _param->TriggerHelpList) {
        // The page restarts with each tip while the count runs on. Tips of 60 and 70 pages give 60
        // and then 40, and later tips add none.
        for (int page = 0; page < tip.Pages() && count < MostPages; ++page, ++count) {
            addPage()->SetData(tip, page, page);
        }
    }
    return count;
}

void TipsDialogView::BindGoToButton(Ref<Button> button, const std::function<void()>& action) {
    button->GetNode()->SetActive(static_cast<bool>(action));
    if (action) {
        // The callback belongs to this opening, so its subscription is kept in _whileOpen, apart
        // from the lasting ones made in Initialize.
        _whileOpen += button->OnClick().Subscribe(this, action);
    }
}

void TipsDialogView::DispPage(int page) {
    // Pages count from 0 but are shown from 1. Of three pages, index 2 reads 3/3 and hides the
    // right arrow.
    _comicListPagerCountList->SetText(Format("{0}/{1}", page + 1, _maxPage));
    _pagerArrowLeft->GetNode()->SetActive(page > 0);
    _pagerArrowRight->GetNode()->SetActive(page < _maxPage - 1);
}

} // namespace Quor
