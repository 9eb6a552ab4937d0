#pragma once

#include "network/endpoints/endpoint.h"
#include "protocol/models/mail.h"

namespace Quor::Server::Mail {

constexpr Endpoint<Models::ConfirmMailResponse, Models::ConfirmMailRequest> MailConfirmMailPost{"/mail/confirm_mail"};
constexpr Endpoint<Models::GetMailListResponse, Models::GetMailListRequest> MailGetMailListPost{"/mail/get_mail_list"};

} // namespace Quor::Server::Mail
