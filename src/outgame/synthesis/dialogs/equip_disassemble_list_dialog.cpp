/*
 * Fills the question put before gear is taken apart: how many pieces go, a warning if something
 * precious is involved, and an icon for each item gained. The icons share one balloon, which a
 * tapped icon moves to itself through the callback set in ShowYield.
 */
#include "outgame/synthesis/dialogs/equip_disassemble_list_dialog.h"

#include "engine/ui/controls/button.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/item_icon_view.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(EquipDisassembleListDialogView);

namespace {

using TailPosition = BalloonTipView::TailPosition;

constexpr Vector2 BalloonOffset{0, -150};

/// For the icon of that number, counting from 1.
TailPosition TailInList(int number) {
    constexpr int Period = 5;
    constexpr int OnTheRight = 4;
    // The fourth of every five icons gets the right tail: 4, 9 and 14 do, while 5 leaves 0 and
    // gets the left.
    return number % Period == OnTheRight ? TailPosition::Right : TailPosition::Left;
}

bool IsPrecious(const Server::Models::ItemObject& yield) {
    return MasterUtility::GetItem(yield.ItemId).Rarity() >= LocalAppConst::Rarity::Epic;
}

} // namespace

void ShowYield(Ref<ItemIconView> icon, const Server::Models::ItemObject& yield, Ref<BalloonTipView> balloon,
               TailPosition tail) {
    // Runs at a later tap, so it holds the icon and balloon by value and takes the item id as an
    // argument instead of keeping the reference to the yield.
    const auto describe = [icon, balloon](int itemId, int, TailPosition side, bool) {
        balloon->Show(ItemExtensions::GetDescription(itemId), icon->GetNode()->Position(), BalloonOffset, side);
    };
    icon->GetNode()->SetActive(true);
    icon->RefreshIconWithAction(yield.ItemId, yield.ItemCount, 0, 0, tail, /*isBottom=*/false, describe);
}

void EquipDisassembleListDialogView::SetParameters(Shared<EquipDisassembleListDialogParameter> param) {
    _disassembleCountText->SetText(TextManager::Format("disassemble_confirm_text", param->EquipCount));
    // Either the gear given up or an item gained can raise the warning; the list holds only the
    // gains, so the gear needs its own flag.
    _rarityOverTextObject->SetActive(param->HasPreciousGear || std::ranges::any_of(param->List, IsPrecious));
    for (int shown = 0; const Server::Models::ItemObject& yield : param->List) {
        // Incremented before use because TailInList counts from 1.
        ShowYield(CloneWhileOpen(_iconOrigin, _itemIconContentArea), yield, _balloonTip, TailInList(++shown));
    }
    ResetScroll(_equipContentScrollRect);
}

Stream<bool> EquipDisassembleListDialogView::OnAnswer() const {
    return YesOrNo(_disassembleButton->OnClick());
}

} // namespace Quor
