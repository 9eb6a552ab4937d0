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

/// A speech balloon with a text or a few icons, which goes with the next lifted finger or with its screen. Its
/// template is "ui/widgets/balloon_tip".
class BalloonTipView : public Kestrel::ViewBase<> {
public:
    enum class TailPosition { Center, Left, Right };

    static constexpr int AnyNumber = 99;

    BalloonTipView();

    /// The tail points at the world point `position`, moved by `relativeLocalPosition`, but no further up or down than
    /// the template's `maxOffset`. With `isBottom` the balloon stands above it. One that would leave the screen goes to
    /// the other side.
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

private:
    struct Entry;

    struct Placement {
        Vector3 Position;
        Vector2 Offset;
        TailPosition Tail = TailPosition::Center;
        bool IsBottom = false;
    };

    void LateUpdate() override;
    void OnDisable() override { Hide(); }
    void Place();
    void SetBalloonPosition(bool isBottom);
    bool IsProtrudesTextAreaFromScreen() const;
    void KeepWithinScreenWidth();
    void ShowEntries(const std::vector<Entry>& entries, int horizontalMax);
    void AddIcon(const Entry& entry);

    Ref<RectTransform> _textArea;
    Ref<Text> _tipText;
    Ref<Grid> _iconGrid;
    Ref<ItemIconView> _itemIconView;
    Ref<EquipIconView> _equipIconView;
    Ref<RectTransform> _tail;
    float _maxOffset = 0;
    FIELDS(_textArea, _tipText, _iconGrid, _itemIconView, _equipIconView, _tail, _maxOffset)

    Placement _placement;
    int _shownAtFrame = 0;
};

} // namespace Quor
