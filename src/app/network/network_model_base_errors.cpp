/*
 * Turns a failed reply into a dialog and a reaction. CheckResponse sorts out missing answers first
 * and looks other codes up in the error tables; the row found decides the dialog's size, texts and
 * buttons, and the pressed button decides the reaction. Codes without a row get a general notice
 * that leads to the title. The reaction is only returned here, and React in the base model carries
 * it out. The dates of the refund period choose the wording when no answer came.
 */
#include "app/dialogs/common_dialog.h"
#include "app/network/network_model_base.h"
#include "masterdata/master_data_manager.h"
#include "masterdata/queries/constants.h"
#include "network/network_utility.h"
#include "protocol/schema/api_error_responses.h"
#include "protocol/schema/local_api_error_responses.h"
#include "rules/text/text_manager.h"

#include <algorithm>

namespace Quor {
namespace {

using ErrorResponce = NetworkModelBase::ErrorResponce;
using ErrorDialogParameter = NetworkModelBase::ErrorDialogParameter;
using ErrorDialogueType = NetworkModelBase::ErrorDialogueType;
using ReactionType = NetworkModelBase::ReactionType;

template <class Table>
void AppendRows(std::vector<ErrorResponce>& rows) {
    const MasterData::TableSet& tables = Kestrel::MasterDataManager::Tables();
    // Either table may not be loaded, for instance when an error comes before the download; it
    // then adds no rows.
    if (!tables.Has<Table>()) {
        return;
    }
    for (const auto& row : tables.Get<Table>()) {
        // Filled by position, so the order must match the fields of ErrorResponce. Neighbouring
        // texts would swap without a compile error.
        rows.push_back({row.Id(), row.ErrorCode(), row.ResponseDialogue(), row.DialogueHeaderText(),
                        row.DialogueMainText(), row.Buttons(), row.Button1Text(), row.Button1Process(),
                        row.Button1JumpScene(), row.Button2Text(), row.Button2Process(), row.Button2JumpScene()});
    }
}

ErrorDialogParameter DialogFor(const ErrorResponce& row, Size size) {
    ErrorDialogParameter dialog{.Parameter = MakeShared<CommonDialogParameter>()};
    CommonDialogParameter& parameter = *dialog.Parameter;
    parameter.DialogSize = size;
    parameter.IsError = true;
    parameter.IsSystemDialog = true;
    parameter.IsModal = true;
    parameter.Title = TextManager::Get(row.DialogueHeaderText);
    parameter.Message = TextManager::Get(row.DialogueMainText);
    parameter.PositiveButtonText = TextManager::Get(row.Button1Text);
    // The button count decides which actions apply. With 1, only the first button's action and
    // scene are taken over and the negative side keeps None; with 0, both keep None, though the
    // first text is still set.
    if (row.Buttons >= 1) {
        dialog.PositiveAction = row.Button1Process;
        dialog.PositiveJumpSceneName = row.Button1JumpScene;
    }
    if (row.Buttons >= 2) {
        parameter.NegativeButtonText = TextManager::Get(row.Button2Text);
        dialog.NegativeAction = row.Button2Process;
        dialog.NegativeJumpSceneName = row.Button2JumpScene;
    }
    if (parameter.PositiveButtonText.empty() && parameter.NegativeButtonText.empty()) {
        parameter.PositiveButtonText = TextManager::Get("dialog_common_close"); // Or nothing would close it.
    }
    return dialog;
}

Task<> ShowErrorNotice(const char* titleKey, const char* messageKey) {
    return CommonDialog::ShowErrorDialog(TextManager::Get(titleKey), TextManager::Get(messageKey), Size::Small);
}

DateTime RefundPeriodStart() {
    return DateTime::Parse(MasterUtility::GetLocalConstString("refund_period_from"));
}

DateTime RefundPeriodEnd() {
    return DateTime::Parse(MasterUtility::GetLocalConstString("refund_period_to"));
}

} // namespace

Task<NetworkModelBase::ResponseCheck> NetworkModelBase::CheckResponse(ApiResult response) {
    if (!response.Error) {
        co_return {.Ok = true};
    }
    // Comes before the table lookup, so a missing answer gets the timeout notice whatever rows the
    // tables hold.
    if (response.ResultCode == Kestrel::Network::ResultCode::NoAnswer) {
        co_return {co_await ShowTimeOutDialog()};
    }
    // Reported before the dialog is awaited; the error then goes through the table like the
    // others.
    if (response.ResultCode == Server::AppResultCode::InvalidMasterDataVersionHash) {
        Kestrel::MasterDataManager::ReportOutdated();
    }
    const Reaction reaction = co_await ShowApiErrorDialog(NetworkUtility::GetErrorCode(response));
    co_return {reaction.Type, reaction.JumpSceneName};
}

Task<NetworkModelBase::Reaction> NetworkModelBase::ShowApiErrorDialog(int errorCode) {
    const auto dialog = CreateApiErrorDialogParameter(errorCode);
    if (!dialog) {
        co_return co_await ShowUnknownApiErrorDialog(errorCode);
    }
    // Without a dialog there is no button to press, so the positive action stands as the answer.
    if (!dialog->IsOpenDialog) {
        co_return {dialog->PositiveAction, dialog->PositiveJumpSceneName};
    }
    co_return co_await ShowApiErrorDialog(*dialog);
}

Task<NetworkModelBase::Reaction> NetworkModelBase::ShowApiErrorDialog(ErrorDialogParameter errorDialog) {
    // True stands for the positive button; anything else takes the negative action, which is None
    // for a dialog with one button.
    if (co_await CommonDialog::Ask(errorDialog.Parameter)) {
        co_return {errorDialog.PositiveAction, errorDialog.PositiveJumpSceneName};
    }
    co_return {errorDialog.NegativeAction, errorDialog.NegativeJumpSceneName};
}

Task<ReactionType> NetworkModelBase::ShowTimeOutDialog() {
    // Before the refund period neither test holds and the ordinary timeout text is shown.
    // Whichever notice appears, the reaction is a move to the title, so the request is not sent
    // again from here.
    if (IsServesEnd()) {
        co_await ShowErrorNotice("service_end_timeout_title_text", "service_end_timeout_message_text");
    } else if (IsRefundPeriod()) {
        co_await ShowErrorNotice("service_ended_title_text", "service_ended_message_text");
    } else {
        co_await ShowErrorNotice("timeout_dialog_title_text", "timeout_dialog_message_text");
    }
    co_return ReactionType::MoveTitle;
}

Task<NetworkModelBase::Reaction> NetworkModelBase::ShowUnknownApiErrorDialog(int /*errorCode*/) {
    co_await ShowErrorNotice("unknown_error_code_dialog_title_text", "unknown_error_code_dialog_message_text");
    co_return {ReactionType::MoveTitle};
}

std::optional<ErrorDialogParameter> NetworkModelBase::CreateApiErrorDialogParameter(int errorCode) {
    const auto rows = GetApiErrorResponce();
    // Takes the first match, and downloaded rows come before local ones. If both tables have a row
    // for the same code, the downloaded one wins.
    const auto row = std::ranges::find(rows, errorCode, &ErrorResponce::ErrorCode);
    if (row == rows.end()) {
        return std::nullopt;
    }
    switch (row->ResponseDialogue) {
    case ErrorDialogueType::None:
        // The actions keep their default None, so this row leaves the player in the current scene
        // without a notice.
        return ErrorDialogParameter{.Parameter = MakeShared<CommonDialogParameter>(), .IsOpenDialog = false};
    case ErrorDialogueType::Small:
        return DialogFor(*row, Size::Small);
    case ErrorDialogueType::Medium:
        return DialogFor(*row, Size::Medium);
    }
    // Reached for a dialogue type outside the three cases; the caller then treats the code as
    // unknown.
    return std::nullopt;
}

// Builds the list anew on each call, so rows that were loaded in the meantime are found.
std::vector<ErrorResponce> NetworkModelBase::GetApiErrorResponce() {
    std::vector<ErrorResponce> rows;
    AppendRows<MasterData::ApiErrorResponses>(rows);
    AppendRows<MasterData::LocalApiErrorResponses>(rows);
    return rows;
}

// Stays true after the refund period is over, as only its start is compared.
bool NetworkModelBase::StartServesEnd() {
    return RefundPeriodStart() < DateTime::Now();
}

// Both ends belong to the period: at the exact end this is still true and IsServesEnd is false,
// which turns true just after.
bool NetworkModelBase::IsRefundPeriod() {
    const DateTime now = DateTime::Now();
    return RefundPeriodStart() <= now && now <= RefundPeriodEnd();
}

bool NetworkModelBase::IsServesEnd() {
    return RefundPeriodEnd() < DateTime::Now();
}

} // namespace Quor
