/*
 * Lays out received items as pages in a scroll view. With several entries in `Pages`,
 * `SetParameters` adds one view for each; otherwise it adds a single view built from `Content`,
 * with its items from `ItemsOfOnlyPage` and its text from `CreateTextContents`. That single page
 * prefers the obtained list in `MailListDataStore` to the mail's attachments, and `OnHide` clears
 * the list so that it does not turn up in the next dialog.
 */
#include "widgets/dialogs/mail_detail_get_dialog.h"

#include "base/text.h"
#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "persistence/stores/mail_list_data_store.h"
#include "protocol/local_app_const.h"
#include "protocol/models/mail.h"
#include "protocol/schema/items.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/reward_icons_view.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(MailDetailGetDialogContentView);
REGISTER_COMPONENT(MailDetailGetDialogView);

namespace {

using TextType = MailDetailGetDialogParameter::DialogTextType;
using Page = MailDetailGetDialogParameter::ShowMailDialogContent;

// The count at which a single page switches to the close button for many icons: 4 keeps the first
// button, 5 takes the second.
constexpr int HorizontalMax = 5;

void ShowText(const Ref<Text>& label, const std::string& text) {
    label->SetText(text);
    label->GetNode()->SetActive(!text.empty());
}

// A page without a mail counts as having no items.
MailDetailGetDialogContentView::Items ItemsOf(const Page& page) {
    return page.Mail ? page.Mail->Items : MailDetailGetDialogContentView::Items();
}

/// Each piece of equipment has an icon of its own.
MailDetailGetDialogContentView::Items PieceByPiece(const MailDetailGetDialogContentView::Items& items) {
    MailDetailGetDialogContentView::Items pieces;
    for (const Shared<Models::ItemObject>& entry : items) {
        const bool isEquipment =
            MasterUtility::GetItem(entry->ItemId).Category() == LocalAppConst::ItemCategory::EquipmentId;
        // Equipment with a count of 3 becomes three entries that share one object, whose own count
        // stays 3. Any other item stays a single entry, whatever its count.
        pieces.Items().insert(pieces.Items().end(), isEquipment ? entry->ItemCount : 1, entry);
    }
    return pieces;
}

} // namespace

// Text-only parameters drop the icons, except on a vote page, which has icons and both messages.
// Without the text-only flag the message is ignored, and a text left empty is switched off.
void MailDetailGetDialogContentView::SetData(const MailDetailGetDialogParameter& param, const Page& page,
                                             const Items& itemObjects, const std::string& message) {
    const bool isVote = page.Type == TextType::VoteItemText;
    ShowText(_topText, isVote ? page.TopMessage : "");
    ShowText(_bottomText, param.IsTextOnly ? message : "");

    const bool showsIcons = isVote || !param.IsTextOnly;
    _itemListContentArea->GetNode()->SetActive(showsIcons);
    if (showsIcons) {
        _itemListContentArea->SetRewards(PieceByPiece(itemObjects), param.IsEquipmentCountText);
    }
}

void MailDetailGetDialogView::SetParameters(Shared<MailDetailGetDialogParameter> param) {
    const auto isVote = [](const Page& page) { return page.Type == TextType::VoteItemText; };
    // A list with a single entry takes the other branch, which works because the parameter's
    // constructor has copied that entry into `Content`.
    if (param->Pages.size() > 1) {
        for (const Page& page : param->Pages) {
            AddPage()->SetData(*param, page, ItemsOf(page), page.BottomMessage);
        }
        // One page that is not a vote is enough to keep the title. Several pages take the close
        // button for many icons without counting them.
        SetFrame(!std::ranges::all_of(param->Pages, isVote), /*hasManyIcons=*/true);
    } else {
        AddPage()->SetData(*param, param->Content, ItemsOfOnlyPage(), CreateTextContents());
        const auto obtained = GetDataStore<MailListDataStore>()->ObtainedItemList;
        const int count = obtained.empty() ? PieceByPiece(ItemsOf(param->Content)).Count() : obtained.Count();
        SetFrame(!isVote(param->Content), count >= HorizontalMax);
    }
    ResetScroll(_scrollRect);
}

void MailDetailGetDialogView::SetFrame(bool hasTitle, bool hasManyIcons) {
    for (const Ref<Node>& part : _titleObjects) {
        part->SetActive(hasTitle);
    }
    _closeButtons.at(0)->SetActive(!hasManyIcons);
    _closeButtons.at(1)->SetActive(hasManyIcons);
}

void MailDetailGetDialogView::OnHide() {
    GetDataStore<MailListDataStore>()->ClearObtainedItemList();
}

Ref<MailDetailGetDialogContentView> MailDetailGetDialogView::AddPage() {
    const auto page = CloneWhileOpen(_mailDetailContentViewOrigin, _scrollRect->Content()->GetNode());
    // Switched on explicitly, so that the original can stay inactive as a mere template.
    page->GetNode()->SetActive(true);
    return page;
}

MailDetailGetDialogContentView::Items MailDetailGetDialogView::ItemsOfOnlyPage() const {
    // What a mail actually gave can differ from its attachments.
    const auto obtained = GetDataStore<MailListDataStore>()->ObtainedItemList;
    return obtained.empty() ? ItemsOf(_param->Content) : obtained;
}

std::string MailDetailGetDialogView::CreateTextContents() const {
    if (_param->Content.Type == TextType::VoteItemText) {
        return _param->Content.BottomMessage;
    }
    // A copy, so the parameter's names stay as they were. Only `GetItemText` puts each name
    // through the template; the other types that get here list the bare names, one to a line.
    std::vector<std::string> lines = _param->GetItemNameList;
    if (_param->Content.Type == TextType::GetItemText) {
        for (std::string& line : lines) {
            line = TextManager::Format("shop_item_get_text", line);
        }
    }
    return Join(lines, "\n");
}

} // namespace Quor
