#pragma once

#include "protocol/models/fwd.h"
#include "server/rules/player/player.h"

// A mail is in the inbox from its day until it is received, so the account keeps only the receipts.
namespace Quor::LocalServer {

/// The newest first.
Records<Models::MailObject> Inbox(const Player& player);
Records<Models::MailObject> MailHistory(const Player& player);

/// Awards all that a mail of the inbox holds. False, and nothing changes, when that would pass a stack limit.
bool ReceiveMail(Player& player, int mailId);

/// The badge, and the news and mails that open by themselves.
void ReportMail(const Player& player, Models::GetHomeInfoResponse& reply);

} // namespace Quor::LocalServer
