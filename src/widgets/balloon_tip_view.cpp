/*
 * Shows a balloon at a point and keeps it on the screen. Show stores the placement and leads to
 * Appear, which activates the node and calls Place. Place sizes the text, sets the balloon against
 * its tail, tries the other side if needed and then corrects it sideways. The placement is kept so
 * that Place can run again when the content changes. LateUpdate, the back key and OnDisable all
 * end in Hide.
 */
#include "widgets/balloon_tip_view.h"

#include "app/android_back_key_manager.h"
#include "app/dialogs/dialog_const.h"
#include "engine/input/input.h"
#include "engine/reactive/streams.h"
#include "engine/render/screen.h"
#include "engine/scene/lookup.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/layout_groups.h"
#include "framework/extensions/transform_extensions.h"

#include <algorithm>
#include <cmath>

namespace Quor {

namespace {

/// From the point to the edge of the text area, and to the middle of the tail's square.
constexpr float TailLength = 18;
// The tail and margin values are in canvas units, not screen pixels.
constexpr float TailCenter = 21;
/// From a left or right tail to that side of the text area.
constexpr float TailInset = 48;
constexpr float ScreenMargin = 12;

/// Whether a dialog has opened over the screen that the node is on.
bool IsCovered(const Node& node) {
    const int order = node.GetComponentInParent<Canvas>()->SortingOrder();
    return std::ranges::any_of(FindNodesWithTag(DialogConst::Tag), [order](const Ref<Node>& dialog) {
        const Ref<Canvas> canvas = dialog->GetComponentInChildren<Canvas>();
        // An equal order does not count, so a dialog does not close a balloon that stands on its
        // own canvas.
        return canvas && canvas->SortingOrder() > order;
    });
}

} // namespace

void BalloonTipView::Show(std::string text, Vector3 position, Vector2 relativeLocalPosition, TailPosition tailPosition,
                          bool isBottom) {
    TransformExtension::RemoveChildren(_iconGrid->GetNode());
    _iconGrid->GetNode()->SetActive(false);
    SetActiveText(true);
    _tipText->SetText(std::move(text));

    _placement = {position, relativeLocalPosition, tailPosition, isBottom};
    if (_isStretch) {
        Appear();
    } else {
        // Hide also cancels an appearance still waiting from an earlier Show, so only the latest
        // text comes up.
        Hide();
        _appearance = Streams::NextFrame().Subscribe(this, [this] { Appear(); });
    }
}

void BalloonTipView::Appear() {
    _shownAtFrame = Time::FrameCount();
    GetNode()->SetActive(true);
    Place();
}

void BalloonTipView::SetMoucePointerShow(std::string text, Vector3 position, float posY) {
    // With a safe area of 1080 by 1920 and the pointer at (200, 1500), this is (-340, 540): the
    // upper left. The tail is then Left and the balloon opens downwards.
    const Vector2 fromMiddle = Input::PointerPosition() - Screen::SafeArea().Size() / 2;
    const bool isLow = fromMiddle.y < 0;
    Show(std::move(text), position, {0, isLow ? posY : -posY},
         fromMiddle.x < 0 ? TailPosition::Left : TailPosition::Right, isLow);
}

void BalloonTipView::OnEnable() {
    _backAction = AndroidBackKeyManager::AddAction(this, [this] { Hide(); });
}

void BalloonTipView::Hide() {
    _appearance.Dispose();
    // OnEnable adds the back key action anew at each showing, so it is given up here.
    _backAction.Dispose();
    GetNode()->SetActive(false);
}

void BalloonTipView::SetActiveText(bool isActive) {
    _tipText->GetNode()->SetActive(isActive);
}

void BalloonTipView::LateUpdate() {
    // The release that opened it does not count.
    const bool isReleased =
        Time::FrameCount() > _shownAtFrame && std::ranges::any_of(Input::Touches(), &Touch::IsLifted);
    // Shown in frame 100, the balloon ignores a lift in that frame and closes on one from frame
    // 101. The search for covering dialogs starts at the parent, so a Canvas on the balloon itself
    // is not the one compared.
    if (isReleased || IsCovered(*GetNode()->Parent())) {
        Hide();
    }
}

void BalloonTipView::Place() {
    HugText();
    const auto [position, offset, tail, isBottom] = _placement;
    SetBalloonPosition(position, offset, tail, isBottom);
    if (_isStretch && IsProtrudesTextAreaFromScreen()) {
        // The switched side is stored in _placement too, so a later Place starts from it. There is
        // no second check after the switch.
        SetBalloonPosition(position, offset, tail, !isBottom);
    }
    KeepWithinScreenWidth();
}

void BalloonTipView::HugText() {
    const Ref<RectTransform> rect = _tipText->GetRect();
    // The width set for the previous text is dropped before measuring. Rounding up, say from 140.3
    // to 141, keeps the last word from wrapping.
    rect->SetLength(Axis::X, {});
    rect->SetWidth(std::ceil(_tipText->Layout().size.x));
}

void BalloonTipView::SetBalloonPosition(Vector3 position, Vector2 relativeLocalPosition, TailPosition tailPosition,
                                        bool isBottom) {
    _placement = {position, relativeLocalPosition, tailPosition, isBottom};
    // Only the size of the vertical offset counts, and isBottom gives the direction. An offset of
    // -80 with a _maxOffset of 50 and isBottom set moves the point up by 50.
    const float distance = std::min(std::abs(relativeLocalPosition.y), _maxOffset);
    const Ref<RectTransform> point = GetComponent<RectTransform>();
    point->SetScreenPosition(position.XY());
    point->SetAnchoredPosition(point->AnchoredPosition() +
                               Vector2{relativeLocalPosition.x, isBottom ? distance : -distance});
    FitTextAreaToTail(isBottom);
}

void BalloonTipView::FitTextAreaToTail(bool isBottom) {
    const float side = isBottom ? 1 : -1;
    const Vector2 half = _textArea->Size() / 2;
    float shift = 0;
    if (_placement.Tail != TailPosition::Center) {
        shift = _placement.Tail == TailPosition::Left ? half.x - TailInset : TailInset - half.x;
    }
    // An area of 300 by 100 with a Left tail, above the point, is shifted by 150 - 48 = 102 and
    // raised by 18 + 50 = 68. Its left side is then 48 left of the tail. Below the point the
    // height becomes -68.
    _textArea->SetAnchoredPosition({shift, side * (TailLength + half.y)});
    _tail->SetAnchoredPosition({0, side * TailCenter});
}

bool BalloonTipView::IsProtrudesTextAreaFromScreen() const {
    const Rect area = _textArea->ScreenRect();
    return area.Min().y < 0 || area.Max().y > Screen::SafeArea().Max().y;
}

void BalloonTipView::KeepWithinScreenWidth() {
    const Rect area = _textArea->ScreenRect();
    // Edges come in pixels and are divided by the scale. At a scale of 2, a left edge at pixel 10
    // is 5 units in, so the area moves right by 12 - 5 = 7. Only the text area moves, and the tail
    // stays on its point.
    const float overLeft = ScreenMargin - area.Min().x / Canvas::ScaleFactor();
    const float overRight = ScreenMargin + (area.Max().x - Screen::SafeArea().Max().x) / Canvas::ScaleFactor();
    const float shift = std::max(overLeft, 0.0F) - std::max(overRight, 0.0F);
    _textArea->SetAnchoredPosition(_textArea->AnchoredPosition() + Vector2{shift, 0});
}

} // namespace Quor
