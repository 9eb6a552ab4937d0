/*
 * Lists the player's inbox or mail history, and receives the mails a request names.
 */
#include "protocol/models/mail.h"

#include "server/endpoint.h"
#include "server/rules/rewards/mail.h"

namespace Quor::LocalServer {
namespace {

using namespace Models;

GetMailListResponse GetMailList(Player& player, const GetMailListRequest& request) {
    return {.MailList = request.IsHistory == LocalAppConst::On ? MailHistory(player) : Inbox(player)};
}

ConfirmMailResponse ConfirmMail(Player& player, const ConfirmMailRequest& request) {
    SharedList<int> leftWaiting;
    for (const int id : request.UserDeliveryItemIds) {
        // One mail that cannot be received does not stop the others. If ids 4, 5 and 6 are sent
        // and 5 fails, 4 and 6 are received and the reply returns 5.
        if (!ReceiveMail(player, id)) {
            leftWaiting.push_back(id);
        }
    }
    auto reply = player.Report<ConfirmMailResponse>();
    reply.StackLimitOverIds = leftWaiting;
    return reply;
}

const Endpoints MailEndpoints{
    {"/mail/get_mail_list", GetMailList},
    {"/mail/confirm_mail", ConfirmMail},
};

} // namespace
} // namespace Quor::LocalServer
