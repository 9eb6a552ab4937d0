#pragma once

#include "base/shared.h"
#include "engine/async/task.h"

namespace Quor {
struct CommonDialogParameter;
}

/// The device's side of deleting an account.
namespace Quor::AccountDeletion {

/// Notes that the server is about to be asked. Should its reply be lost, the next login tells what became of it.
void NoteSent();
/// Whether that note is about the device's account.
bool WasSent();
void DropNote();

/// Removes the account, every save and every download from the device.
Task<> ClearLocalData();
/// The stock dialog that says it is done.
Shared<CommonDialogParameter> SuccessNotice();

} // namespace Quor::AccountDeletion
