/*
 * Pages through the boxes of a gacha and lists the prizes of the one in view. Show sets the
 * player's box and the pager, whose Index then drives LineUpChengUi on each page change. That
 * method stores the box in _lineUpIndex, and the pick-up prize, the row count and the rows are all
 * read from it. Pages count from 0 and boxes from 1, hence the conversions by one.
 */
#include "outgame/gacha/box_line_up_view.h"

#include "app/scroll/snap_scroll_rect.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/recycling_list.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "outgame/gacha/box_stock.h"
#include "rules/text/text_manager.h"
#include "widgets/balloon_tip_view.h"
#include "widgets/icons/product_icon_view.h"
#include "widgets/icons/reward_icons_view.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(BoxLineUpView);

namespace {

constexpr int ProductIconRow = 4;
constexpr double FirstFillDelay = 0.3;

} // namespace

void BoxLineUpView::Show(Shared<Models::Gacha> gacha, int currentBox) {
    // The old pointer is empty only on the first call, so the subscriptions are made once however
    // often the page is opened. The gacha must not be null, as Stock() dereferences it.
    if (!std::exchange(_gacha, std::move(gacha))) {
        Initialize();
    }
    _currentBox = currentBox;
    const int boxCount = Stock().BoxCount();
    // Pages are kept between calls and only missing ones are cloned: with 3 present, 5 boxes add
    // 2, and 2 boxes add none.
    for (; _pageCount < boxCount; ++_pageCount) {
        Clone(_boxOrigin, _boxParent)->SetActive(true);
    }
    _snapScrollRect->Setup(boxCount);
    _snapScrollRect->ChangeIndex(currentBox - 1);
    // Called directly, because the Index subscription skips its first value and an unchanged index
    // need not bring another.
    LineUpChengUi(currentBox);
    _currentText->SetActive(true);
}

void BoxLineUpView::Initialize() {
    _loopScroll->SetSource(this, _rowOrigin, [this](Ref<Node> row, int index) { SerLoopObject(row, index); });
    _pickUpIcon->OpeningOf = [](int, int) { return RewardIconsView::Opening{BalloonTipView::TailPosition::Left}; };
    _lineUpLeftButton->OnClick().Subscribe(this, [this] { _snapScrollRect->MovePrev(); });
    _lineUpRightButton->OnClick().Subscribe(this, [this] { _snapScrollRect->MoveNext(); });
    _snapScrollRect->Index().Skip(1).Subscribe(this, [this](int page) { LineUpChengUi(page + 1); });
    _snapScrollRect->OnStartDraggingOrMoving.Subscribe(this, [this] { _currentText->SetActive(false); });
    // The mark is hidden while the pager moves and comes back only if it stops on the player's own
    // box.
    _snapScrollRect->OnFinishDraggingOrMoving.Subscribe(
        this, [this] { _currentText->SetActive(_lineUpIndex == _currentBox); });
}

BoxStock BoxLineUpView::Stock() const {
    return BoxStock(*_gacha);
}

void BoxLineUpView::LineUpChengUi(int box) {
    // Stored first, since PickUpItem, RefillPrizes and SerLoopObject take the box from here and
    // not as an argument.
    _lineUpIndex = box;
    _lineUpLeftButton->GetNode()->SetActive(Stock().HasBox(box - 1));
    _lineUpRightButton->GetNode()->SetActive(Stock().HasBox(box + 1));
    _currentBoxCountText->SetText(TextManager::Format("boxgacha_step_format", box));
    PickUpItem();
    RefillPrizes();
}

void BoxLineUpView::PickUpItem() {
    const std::vector<BoxStock::Prize> featured = Stock().FeaturedPrizes(_lineUpIndex);
    // Cleared explicitly, or the prize of the box viewed before would stay on show.
    if (featured.empty()) {
        _pickUpIcon->SetPickUpIcon({});
        _pickUpItemNameText->SetText({});
        _pickUpItemCountText->SetText({});
        return;
    }
    const BoxStock::Prize& prize = featured.front();
    _pickUpIcon->SetPickUpIcon({prize.ItemId()}, prize.ItemQuantity());
    _pickUpItemNameText->SetText(TextManager::Get(MasterUtility::GetItem(prize.ItemId()).Name()));
    _pickUpItemCountText->SetText(
        TextManager::Format("boxgacha_draw_quantity_format", BoxStock::Left(prize), prize.DrawQuantity()));
}

Task<> BoxLineUpView::RefillPrizes() {
    if (!_wasFilled) {
        co_await Delay(FirstFillDelay);
        // Set after the wait, so paging during it starts another wait. Each fill reads
        // _lineUpIndex afterwards and so shows the box in view by then.
        _wasFilled = true;
    }
    const int prizeCount = static_cast<int>(Stock().Prizes(_lineUpIndex).size());
    // Rounds up to whole rows: 9 prizes need 3 rows, 8 need 2 and none need 0.
    _loopScroll->TotalCount = (prizeCount + ProductIconRow - 1) / ProductIconRow;
    _loopScroll->Refill();
}

void BoxLineUpView::SerLoopObject(Ref<Node> row, int index) const {
    std::vector<BoxStock::Prize> prizes = Stock().Prizes(_lineUpIndex);
    // Sorted the same way for every row, so that the slices fit together without gaps or repeats.
    // For 9 prizes, row 2 starts at index 8 and holds one.
    std::ranges::stable_sort(prizes, std::greater(), &BoxStock::Prize::Type);

    std::vector<BoxGachaItem> line;
    for (int at = index * ProductIconRow; at < std::ssize(prizes) && std::ssize(line) < ProductIconRow; ++at) {
        const BoxStock::Prize& prize = prizes[at];
        // The names cross here: the prize's DrawQuantity becomes MaxCount, while DrawQuantity
        // takes its ItemQuantity.
        line.push_back({
            .ShowItem = MasterUtility::GetItem(prize.ItemId()),
            .CurrentCount = BoxStock::Left(prize),
            .MaxCount = prize.DrawQuantity(),
            .DrawQuantity = prize.ItemQuantity(),
        });
    }
    row->GetComponent<ProductItemLineContentView>()->SetData(line, _balloonTip);
}

} // namespace Quor
