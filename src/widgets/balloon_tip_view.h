#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"
#include "protocol/schema/achievements.h"
#include "protocol/schema/items.h"
#include "protocol/schema/shop_items.h"

#include <string>
#include <vector>

namespace Quor {

class EquipIconView;
class Grid;
class ItemIconView;
class RectTransform;
class Text;

/// A speech balloon with a text or a few icons, which goes with the next lifted finger, the back key or its screen. Its
/// template is "ui/widgets/balloon_tip".
class BalloonTipView : public Kestrel::ViewBase<> {
public:
    enum class TailPosition { Center, Left, Right };

    static constexpr int AnyNumber = 99;

    BalloonTipView();

    /// The tail points at the world point `position`, moved by `relativeLocalPosition`, but no further up or down than
    /// the template's `maxOffset`. With `isBottom` the balloon stands above it. One that would leave the screen goes to
    /// the other side. Without the template's `isStretch` it never changes sides, and shows a frame later.
    virtual void Show(std::string text, Vector3 position, Vector2 relativeLocalPosition,
                      TailPosition tailPosition = TailPosition::Center, bool isBottom = false);
    /// Opens towards the middle of the screen from where the pointer is.
    void SetMoucePointerShow(std::string text, Vector3 position, float posY);

    /// These fill a balloon that `Show` has placed with an empty text.
    void ShowItemIcon(const std::vector<MasterData::ShopItem>& itemList, int horizontalMax = AnyNumber);
    void ShowItemIcon(const std::vector<MasterData::Item>& itemList, int horizontalMax = AnyNumber);
    void ShowAchievementItemIcon(const MasterData::Achievement& achievement, int horizontalMax = AnyNumber);

    void Hide();
    bool IsShow() const { return GetNode()->IsActiveSelf(); }
    void SetActiveText(bool isActive);

    // The steps of showing

    void SetBalloonPosition(Vector3 position, Vector2 relativeLocalPosition,
                            TailPosition tailPosition = TailPosition::Center, bool isBottom = false);
    /// Puts the text area, whatever its size, against the tail.
    void FitTextAreaToTail(bool isBottom);
    bool IsProtrudesTextAreaFromScreen() const;
    /// Fills up the last of several rows with the template's `spaceIconOrigin`, if it has one.
    void SetSpaceIcon(int itemListCount, int horizontalMax);

private:
    struct Entry;

    struct Placement {
        Vector3 Position;
        Vector2 Offset;
        TailPosition Tail = TailPosition::Center;
        bool IsBottom = false;
    };

    void LateUpdate() override;
    void OnEnable() override;
    void OnDisable() override { Hide(); }
    void Place();
    void HugText();
    void Appear();
    void KeepWithinScreenWidth();
    void ShowEntries(const std::vector<Entry>& entries, int horizontalMax);
    void AddIcon(const Entry& entry);

    Ref<RectTransform> _textArea;
    Ref<Text> _tipText;
    Ref<Grid> _iconGrid;
    Ref<ItemIconView> _itemIconView;
    Ref<EquipIconView> _equipIconView;
    Ref<RectTransform> _tail;
    OptionalRef<Node> _spaceIconOrigin;
    float _maxOffset = 0;
    /// The text area grows with its text. Otherwise the template gives it a height.
    bool _isStretch = true;
    FIELDS(_textArea, _tipText, _iconGrid, _itemIconView, _equipIconView, _tail, _spaceIconOrigin, _maxOffset,
           _isStretch)

    Placement _placement;
    int _shownAtFrame = 0;
    Subscription _appearance;
    Subscription _backAction;
};

} // namespace Quor
