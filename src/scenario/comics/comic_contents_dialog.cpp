/*
 * Shows the comics from the store in a recycling, snapping scroll, and decides whether a touch
 * turns, enlarges, moves or resets a page. Opening fills the scroll with page loading switched
 * off, jumps to the chosen comic, and a frame later starts the loads. Zoom, Move and EndTouch
 * share two flags: one says that the page is enlarged, the other that the present touch has
 * already done something. Each change of the first goes through SetZoomed, which keeps the
 * scroll's dragging and the arrow buttons in step with it.
 */
#include "scenario/comics/comic_contents_dialog.h"

#include "app/scroll/quor_infinite_scroll_view.h"
#include "app/scroll/snap_scroll_rect.h"
#include "app/touch/operation_event_trigger.h"
#include "engine/loop/time.h"
#include "engine/ui/controls/button.h"
#include "masterdata/queries/rates.h"
#include "masterdata/queries/resources.h"
#include "persistence/stores/progress_stores.h"
#include "scenario/comics/comic_extension.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(ComicContentsDialogView);
REGISTER_COMPONENT_AS("ComicPages", QuorInfiniteScrollView<ComicDataParameter>);

using MasterUtility::GetConstFloat;

void ComicContentsDialogView::Initialize() {
    // Set before the scroll is first filled, so that each item is recorded in the order of its
    // creation, on which the lookup of the current page relies.
    _infiniteScroll->OnInstantiateItem = [this](Ref<Node> item) {
        _contentItemList.push_back(item->GetComponent<ComicContentItemView>());
    };
    BindGestures();
    BindPaging();
}

void ComicContentsDialogView::BindGestures() {
    _comicInput->OnPointerDownEvent.Subscribe(this, [this] {
        _tapStartTime = Time::Realtime();
        // A touch that begins with several fingers is a gesture from the start, so lifting them
        // does not reset the page.
        _isGesture = OperationEventTrigger::IsMultiTapping();
        _operationIcon->SetActive(false);
    });
    _comicInput->OnPointerUpEvent.Subscribe(this, [this] { EndTouch(); });
    _comicInput->OnDragEvent.Subscribe(this, [this](const PointerEvent& drag) { Move(drag); });
    _comicInput->OnPinch.Subscribe(this,
                                   [this](float pixels) { Zoom(pixels * GetConstFloat("comic_adjust_zoom_rate")); });
}

void ComicContentsDialogView::BindPaging() {
    _leftButton->OnClick().Subscribe(this, [this] { _scrollSnap->MovePrev(); });
    _rightButton->OnClick().Subscribe(this, [this] { _scrollSnap->MoveNext(); });
    _scrollSnap->OnStartDraggingOrMoving.Subscribe(this, [this] {
        _operationIcon->SetActive(false);
        // Leaving a page undoes its enlargement, so that an item reused for another comic starts
        // at its normal size and place.
        ResetPages();
    });
    _scrollSnap->Index().Subscribe(this, [this](int index) {
        // The index may be reported while there are no pages, and at() would then throw.
        if (!_comicDataList.empty()) {
            _param->SetViewedComic(_comicDataList.at(index).Comic.Id());
        }
        SetActiveTurningPageButton();
    });
}

void ComicContentsDialogView::SetParameters(Shared<ComicContentsDialogParameter> param) {
    _operationIcon->SetActive(false);
    _comicDataList = OwnedComics();
}

std::vector<ComicDataParameter> ComicContentsDialogView::OwnedComics() {
    std::vector<ComicDataParameter> pages;
    for (const Shared<Models::UserComic>& owned : GetDataStore<ComicDataStore>()->ComicList) {
        // The server may know comics that this master data does not.
        if (const auto comic = MasterUtility::GetComic(static_cast<int>(owned->ComicId)); comic.IsValid()) {
            pages.push_back({comic, ComicExtension::GetComicTitle(comic)});
        }
    }
    return pages;
}

Task<> ComicContentsDialogView::OnOpen() {
    // Not awaited, so the dialog goes on opening while the pages load.
    CreateComicScroll();
    co_await QuorDialogViewBase::OnOpen();
    OperationEventTrigger::SetEnableMultTap(true);
}

void ComicContentsDialogView::OnHide() {
    OperationEventTrigger::SetEnableMultTap(false);
    ResetPages();
}

/// The items load nothing until the scroll has moved them to the first page.
Task<> ComicContentsDialogView::CreateComicScroll() {
    for (const Ref<ComicContentItemView>& item : _contentItemList) {
        // With this off, a refresh only caches the data, and items passed over on the way to the
        // chosen page load nothing.
        item->CanAutoRefreshItem = false;
    }
    _scrollSnap->Setup(static_cast<int>(_comicDataList.size()));
    _infiniteScroll->Refresh(_comicDataList);
    const auto chosen =
        std::ranges::find(_comicDataList, _param->Comic.Id(), [](const auto& page) { return page.Comic.Id(); });
    // A comic that is not in the list opens the first page.
    _scrollSnap->ChangeIndex(chosen == _comicDataList.end() ? 0 : static_cast<int>(chosen - _comicDataList.begin()));
    SetActiveTurningPageButton();
    co_await NextFrame();
    co_await StartComicItemRefresh();
}

Task<> ComicContentsDialogView::StartComicItemRefresh() {
    const Ref<ComicContentItemView> current = GetCurrentComicContentItemView();
    for (const Ref<ComicContentItemView>& item : _contentItemList) {
        // From here on, an item that the scroll refreshes for another page loads its comic by
        // itself.
        item->CanAutoRefreshItem = true;
        if (item != current) {
            item->CreateComic();
        }
    }
    // Only the visible page is awaited, so the icon appears once that page is there, whatever the
    // state of its neighbours.
    co_await current->CreateComic();
    _operationIcon->SetActive(true);
}

Ref<ComicContentItemView> ComicContentsDialogView::GetCurrentComicContentItemView() const {
    // With 3 items, page 7 is shown by item 1.
    return _contentItemList.at(_scrollSnap->Index().Value() % _contentItemList.size());
}

void ComicContentsDialogView::Zoom(float magnification) {
    if (State() != DialogState::Open || _scrollSnap->IsMoving()) {
        return;
    }
    const Ref<ComicContentItemView> page = GetCurrentComicContentItemView();
    // With limits of 1 and 3, for instance, a page at 2.9 enlarged by 0.4 stops at 3.
    const float size = std::max(std::min(page->ComicSize() + magnification, GetConstFloat("comic_max_zoom_size")),
                                GetConstFloat("comic_min_zoom_size"));
    page->SetComicSize(size);
    _isGesture = true;
    _operationIcon->SetActive(false);
    // The comparison is exact, so a page shrunk below 1 counts as zoomed too and cannot be turned
    // by dragging.
    SetZoomed(size != 1);
}

void ComicContentsDialogView::Move(const PointerEvent& drag) {
    if (_isZoom && !_comicInput->IsPinching()) {
        // The drag is converted to canvas units so that the page keeps up with the finger: at a
        // scale factor of 1.5, a drag of 30 moves it by 20.
        GetCurrentComicContentItemView()->SetComicPosition(drag.Delta / Canvas::ScaleFactor());
        _isGesture = true;
    }
}

void ComicContentsDialogView::EndTouch() {
    const bool isShort = Time::Realtime() - _tapStartTime <= GetConstFloat("comic_reset_tap_time");
    // Only a brief touch with one finger that neither zoomed nor moved the page counts as a tap.
    if (isShort && !_isGesture && !OperationEventTrigger::IsMultiTapping()) {
        ResetPages();
    }
}

void ComicContentsDialogView::ResetPages() {
    for (const Ref<ComicContentItemView>& item : _contentItemList) {
        item->ResetRectTransform();
    }
    SetZoomed(false);
}

/// An enlarged page takes the drags that would turn it.
void ComicContentsDialogView::SetZoomed(bool isZoom) {
    _isZoom = isZoom;
    _scrollSnap->SetIsDragEnable(!isZoom);
    SetActiveTurningPageButton();
}

void ComicContentsDialogView::SetActiveTurningPageButton() {
    const int index = _scrollSnap->Index().Value();
    _leftButton->GetNode()->SetActive(!_isZoom && index > 0);
    _rightButton->GetNode()->SetActive(!_isZoom && index < _scrollSnap->MaxIndex());
}

} // namespace Quor
