#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

struct EventContent;

struct EventCountRecoveryDialogParameter : DialogParameterBase {
    Shared<Quor::EventContent> EventContent;
};

/// Offers to restore an event's challenges for an item or an advertisement.
// TODO(outgame/events): the dialog and its template. Only an event quest leads here.
class EventCountRecoveryDialogView final : public QuorDialogViewBase<EventCountRecoveryDialogParameter> {
public:
    /// The advertisement's button.
    Stream<> OnPositiveClickButton() const { return _onPositiveClick; }
    /// The item's button.
    Stream<> OnClickRecoveryButton() const { return _onRecoveryClick; }

private:
    Subject<> _onPositiveClick;
    Subject<> _onRecoveryClick;
};

} // namespace Quor
