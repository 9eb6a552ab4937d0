#pragma once

#include "network/endpoints/api_task.h"
#include "protocol/models/mail.h"

namespace Quor::Server::Mail {

ApiTask<Models::ConfirmMailResponse> MailConfirmMailPost(Models::ConfirmMailRequest request);
ApiTask<Models::GetMailListResponse> MailGetMailListPost(Models::GetMailListRequest request);

} // namespace Quor::Server::Mail
