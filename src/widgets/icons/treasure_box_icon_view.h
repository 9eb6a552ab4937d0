#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"
#include "protocol/local_app_const.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/fwd.h"

#include <optional>

namespace Quor {

class EquipIconCategoryView;
class EquipIconFrameView;
class EquipIconStarView;
class Sprite;
class SpriteRenderer;
class TextRenderer;

/// The icon of a prize or a piece of equipment as a card in a scene, one unit wide. Its template is
/// "ui/widgets/treasure_box_icon".
class TreasureBoxIconView final : public Kestrel::ViewBase<> {
public:
    using Attribute = std::optional<LocalAppConst::AttributeType>;

    /// Every refresh does this first.
    void Initialize();
    void RefreshIcon(const Shared<Server::Models::UserEquipment>& userEquipment, bool isElement);
    /// An item with the frame and stars of its rarity.
    void RefreshIcon(const MasterData::Item& item);
    /// A prize; `equipment` is empty for any other item. An agent's portrait stays hidden until `CharaIcon` is shown.
    void GachaRefreshIcon(const MasterData::Equipment& equipment, const MasterData::Item& item, int itemCount,
                          Attribute attribute = {});

    /// While it is on, whatever an animation hides or fades of a prize comes back in the next frame.
    void SetEvent(bool isActive);
    void InitFrameColor();
    Ref<SpriteRenderer> CharaIcon() const { return _charaIcon; }

    bool IsInitialized = false;

private:
    void BindEvent();
    void ShowEquipmentMarks(LocalAppConst::EquipmentType type, int rarity, int level);
    void HideEquipmentMarks();
    void ShowElement(Attribute attribute);
    void ShowPicture(int itemId);
    void PreparePortrait(const MasterData::Veyra& veyra);

    Ref<EquipIconFrameView> _frameView;
    Ref<EquipIconCategoryView> _categoryView;
    Ref<EquipIconStarView> _starView;
    Ref<SpriteRenderer> _equipIcon;
    Ref<SpriteRenderer> _charaIcon;
    Ref<TextRenderer> _levelText;
    Ref<TextRenderer> _itemText;
    Ref<SpriteRenderer> _elementIconView;
    /// In the order of the elements.
    std::vector<Shared<Sprite>> _elements;
    FIELDS(_frameView, _categoryView, _starView, _equipIcon, _charaIcon, _levelText, _itemText, _elementIconView,
           _elements)

    Subscription _restoring;
    bool _isEquip = false;
};

} // namespace Quor
