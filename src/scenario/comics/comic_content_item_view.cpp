/*
 * Loads one comic's prefab under a content node and keeps that node's scale and offset within
 * limits. Refresh caches the data, and CreateComic loads from that cache, either at once or when
 * the owner calls it later. Zooming and dragging both end in SetComicPosition, which adds to the
 * stored shift, clamps it and places the node at its resting position plus the result.
 */
#include "scenario/comics/comic_content_item_view.h"

#include "engine/ui/canvas.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/rect_transform.h"
#include "framework/assets/remote_asset_utility.h"
#include "scenario/comics/comic_text_box.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(ComicContentItemView);

namespace {

constexpr const char* FallbackComic = "comics_0001";

std::string AddressOf(const std::string& name) {
    return "ComicPrefab/" + name + ".prefab";
}

/// Along one axis. `overhang` is how far each edge of a centred page would lie outside the screen.
float Limit(float shift, float overhang, float offset) {
    // An overhang of 200 with an offset of 50 allows -250 to 150. A page smaller than the screen,
    // with an overhang of -100 and no offset, gets 0 to 0 and stays put. The zeros also keep the
    // lower bound from passing the upper, which std::clamp requires.
    return std::clamp(shift, std::min(-overhang - offset, 0.0F), std::max(overhang - offset, 0.0F));
}

} // namespace

void ComicContentItemView::OnCreate() {
    ViewBase::OnCreate();
    _restPosition = _contentRoot->AnchoredPosition();
}

void ComicContentItemView::Refresh(const ComicDataParameter& data) {
    ViewBase::Refresh(data);
    _cacheComicData = data;
    if (CanAutoRefreshItem) {
        CreateComic();
    }
}

Task<> ComicContentItemView::CreateComic() {
    const CancellationToken load = _load.Renew();
    if (const Ref<Node> previous = std::exchange(_comicObj, nullptr)) {
        previous->Destroy();
    }
    // Copied because another Refresh may overwrite the cache while the load is awaited.
    const ComicDataParameter data = _cacheComicData;
    _titleText->SetText(data.Title);
    const Ref<Node> original = data.Comic.IsValid() ? co_await LoadComic(data.Comic.Prefab()) : nullptr;
    if (original && !load.IsCancelled()) {
        _comicObj = Clone(original, _contentRoot->GetNode());
        _comicObj->GetComponent<ComicContentsView>()->Initialize(data.Comic.Id());
    }
}

Task<Ref<Node>> ComicContentItemView::LoadComic(std::string name) {
    const Ref<Node> page = co_await Kestrel::RemoteAssetUtility::GetAsset<Node>(AddressOf(name));
    co_return page ? page : co_await Kestrel::RemoteAssetUtility::GetAsset<Node>(AddressOf(FallbackComic));
}

float ComicContentItemView::ComicSize() const {
    return _contentRoot->GetNode()->LocalScale().y;
}

void ComicContentItemView::SetComicSize(float size) {
    _contentRoot->GetNode()->SetLocalScale({size, size, 1});
    // Moving by nothing clamps again, since a shift allowed at a larger size may be too far at
    // this one.
    SetComicPosition({});
}

void ComicContentItemView::SetComicPosition(Vector2 moveDiff) {
    _shift = KeepComicMovableLimitPosition(_shift + moveDiff);
    _contentRoot->SetAnchoredPosition(_restPosition + _shift);
}

Vector2 ComicContentItemView::KeepComicMovableLimitPosition(Vector2 shift) const {
    const Vector2 overhang = (_contentRoot->Size() * ComicSize() - Canvas::ReferenceSize) / 2;
    return {Limit(shift.x, overhang.x, 0), Limit(shift.y, overhang.y, _restPosition.y)};
}

void ComicContentItemView::ResetRectTransform() {
    _shift = {};
    SetComicSize(1);
}

} // namespace Quor
