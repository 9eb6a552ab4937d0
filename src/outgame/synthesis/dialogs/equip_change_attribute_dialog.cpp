/*
 * Lets the player pick one of the owned stones for changing an element and, on a second page, name
 * the element. SetParameters makes the stone icons and starts on the first page;
 * ChangeAttributeContent(true) turns to the second. OnClickItemIcon and OnClickAttribute report
 * the two choices, and both also carry the close button, so a caller waiting on either one hears
 * of a closing too.
 */
#include "outgame/synthesis/dialogs/equip_change_attribute_dialog.h"

#include "engine/reactive/streams.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"
#include "framework/utility/utility.h"
#include "rules/queries/texts.h"
#include "widgets/icons/element_icon_view.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(EquipChangeAttributeSpecifiedButtonView);
REGISTER_COMPONENT(EquipChangeAttributeDialogView);

namespace {

using LocalAppConst::AttributeType;

// SetParameters walks every id from the first to the last inclusive, so the stones' ids must be
// consecutive and any id placed between them is offered as a stone.
constexpr int FirstStoneId = LocalAppConst::ItemId::GoldChangeAttribute;
constexpr int LastStoneId = LocalAppConst::ItemId::SpecifiedChangeAttribute;

} // namespace

void EquipChangeAttributeSpecifiedButtonView::OnEnable() {
    // Icon and label come from the same field that the click stream sends, so the answer matches
    // what the button shows.
    _elementIconView->Refresh(_attributeType);
    _elementText->SetText(MasterUtility::GetAttributeText(_attributeType));
}

Stream<AttributeType> EquipChangeAttributeSpecifiedButtonView::OnClickAttributeButton() const {
    return _onClickAttributeButton->OnClick().MapTo(_attributeType);
}

void EquipChangeAttributeDialogView::SetParameters(Shared<DialogParameterBase>) {
    bool hasAny = false;
    for (int itemId = FirstStoneId; itemId <= LastStoneId; ++itemId) {
        if (const int count = Utility::GetItemCount(itemId); count > 0) {
            CreateItemIcon(itemId, count);
            hasAny = true;
        }
    }
    // Exactly one of the list and the note is visible. Stones with counts 0, 2 and 0 give one icon
    // and no note.
    _stones->SetActive(hasAny);
    _noStoneNote->SetActive(!hasAny);
    ChangeAttributeContent(/*isSpecified=*/false);
}

void EquipChangeAttributeDialogView::CreateItemIcon(int itemId, int count) {
    const Ref<ItemIconView> icon = CloneWhileOpen(_itemIconOrigin, _stones);
    icon->GetNode()->Name = "item" + std::to_string(itemId);
    icon->GetNode()->SetActive(true);
    icon->RefreshIcon(itemId, count);
    // Kept in _whileOpen, so the subscription ends with the opening that the cloned icon belongs
    // to. Passing taps to one subject means OnClickItemIcon also hears icons made after its stream
    // was taken.
    _whileOpen +=
        icon->OnClickItemIconButton().Subscribe(this, [this, itemId] { _onClickItemIconSubject.Send(itemId); });
}

void EquipChangeAttributeDialogView::ChangeAttributeContent(bool isSpecified) {
    _titleText->SetKey(isSpecified ? "WorkshopPickElementTitle" : "WorkshopPickStoneTitle");
    _itemContentObject->SetActive(!isSpecified);
    _specifiedContentObject->SetActive(isSpecified);
}

Stream<int> EquipChangeAttributeDialogView::OnClickItemIcon() const {
    return OnClickClose().MapTo(0).Merge(_onClickItemIconSubject);
}

Stream<std::optional<AttributeType>> EquipChangeAttributeDialogView::OnClickAttribute() const {
    using Answer = std::optional<AttributeType>;
    std::vector<Stream<Answer>> answers{OnClickClose().MapTo(Answer())};
    for (const auto& button : _specifiedAttributeButtonViews) {
        // Wrapping the element keeps it apart from the empty answer of the close button, even if
        // its numeric value is 0.
        answers.push_back(button->OnClickAttributeButton().Map([](AttributeType named) { return Answer(named); }));
    }
    return Streams::Merge(answers);
}

} // namespace Quor
