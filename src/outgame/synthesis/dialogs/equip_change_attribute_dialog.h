#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/local_app_const.h"

#include <optional>

namespace Quor {

class Button;
class ElementIconView;
class ItemIconView;
class Text;

/// One of the elements that the player may name.
class EquipChangeAttributeSpecifiedButtonView final : public Component {
public:
    Stream<LocalAppConst::AttributeType> OnClickAttributeButton() const;

private:
    void OnEnable() override;

    Ref<Button> _onClickAttributeButton;
    Ref<ElementIconView> _elementIconView;
    Ref<Text> _elementText;
    LocalAppConst::AttributeType _attributeType{};
    FIELDS(_onClickAttributeButton, _elementIconView, _elementText, _attributeType)
};

/// Offers the owned stones and, on a second page, the elements for the stone that gives any.
class EquipChangeAttributeDialogView final : public QuorDialogViewBase<> {
public:
    static constexpr std::string_view PrefabPath = "ui/synthesis/equip_change_attribute_dialog";

    void ChangeAttributeContent(bool isSpecified);
    /// A stone's id, or 0 for the close button.
    Stream<int> OnClickItemIcon() const;
    /// Nothing for the close button.
    Stream<std::optional<LocalAppConst::AttributeType>> OnClickAttribute() const;

private:
    void SetParameters(Shared<DialogParameterBase> param) override;
    void CreateItemIcon(int itemId, int count);

    Ref<Text> _titleText;
    Ref<Node> _itemContentObject;
    Ref<Node> _specifiedContentObject;
    Ref<Node> _stones;
    Ref<Node> _noStoneNote;
    Ref<ItemIconView> _itemIconOrigin;
    std::vector<Ref<EquipChangeAttributeSpecifiedButtonView>> _specifiedAttributeButtonViews;
    FIELDS(_titleText, _itemContentObject, _specifiedContentObject, _stones, _noStoneNote, _itemIconOrigin,
           _specifiedAttributeButtonViews)

    Subject<int> _onClickItemIconSubject;
};

} // namespace Quor
