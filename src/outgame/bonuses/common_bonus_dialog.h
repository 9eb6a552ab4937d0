#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "engine/ui/layout/layout_types.h"
#include "protocol/models/inventory.h"

#include <functional>

namespace Quor {

struct CommonBonusDialogParameter : DialogParameterBase {
    std::string TitleText;
    std::string MessageText;
    std::string ButtonText;
    std::string BannerKey;
    SharedList<Shared<Server::Models::ItemObject>> ItemObjects;
    /// Without one there is no footer button.
    std::function<void()> ButtonCallBack;
    /// Zero keeps the template's size, and its inner margins.
    Vector2 DialogSize;
    Edges LayOutValue;
};

/// Announces a bonus and its rewards.
class CommonBonusDialogView final : public QuorDialogViewBase<CommonBonusDialogParameter> {
public:
    /// Shows it until its close button or its footer button is clicked.
    // TODO(outgame/bonuses): the dialog.
    static Task<> Show(Shared<CommonBonusDialogParameter> param) { return {}; }
};

} // namespace Quor
