#pragma once

#include "base/shared.h"
#include "framework/dialogs/dialog_parameter.h"
#include "protocol/models/fwd.h"

#include <string>
#include <vector>

namespace Quor {

/// What the player has just received.
struct MailDetailGetDialogParameter : Kestrel::DialogParameterBase {
    enum class DialogTextType { Non, NoConvert, GetItemText, VoteItemText };

    /// One page of rewards.
    struct ShowMailDialogContent {
        Shared<Server::Models::MailObject> Mail;
        DialogTextType Type = DialogTextType::Non;
        std::string TopMessage;
        std::string BottomMessage;
    };

    /// Icons only.
    MailDetailGetDialogParameter(Shared<Server::Models::MailObject> mail, bool isEquipmentCountText);
    /// One line of text for each name.
    MailDetailGetDialogParameter(std::vector<std::string> getItemNameList, DialogTextType type);
    /// With `VoteItemText`, icons between two messages; otherwise the items' names.
    MailDetailGetDialogParameter(Shared<Server::Models::MailObject> mail, DialogTextType type, std::string topMessage,
                                 std::string bottomMessage);
    explicit MailDetailGetDialogParameter(std::vector<ShowMailDialogContent> contents);

    /// The only page, or the first of `Pages`.
    ShowMailDialogContent Content{.Type = DialogTextType::NoConvert};
    std::vector<ShowMailDialogContent> Pages;
    std::vector<std::string> GetItemNameList;
    bool IsTextOnly = false;
    /// Equipment icons show their count instead of their level.
    bool IsEquipmentCountText = false;
};

} // namespace Quor
