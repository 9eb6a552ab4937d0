#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/schema/comics.h"

namespace Quor {

struct InGameGetComicDialogParameter : DialogParameterBase {
    std::vector<MasterData::Comic> GetComicList;
};

/// Presents the comics that a battle has won.
class InGameGetComicDialogView final : public QuorDialogViewBase<InGameGetComicDialogParameter> {
public:
    /// Opens it, and closes it when its presentation has ended.
    // TODO(scenario): the dialog.
    static Task<> Show(Shared<InGameGetComicDialogParameter> param) { return {}; }
};

} // namespace Quor
