#pragma once

#include "app/dialogs/quor_dialog_view.h"

#include <string>

namespace Quor {

class QuorButton;
class UseItemCountCountentView;

/// In red when the player has fewer.
std::string CrystalCostText(int cost);

struct SeasonStepOpenDialogParameter : DialogParameterBase {
    int Cost = 0;
    /// Empty keeps the button's picture.
    std::string Icon;
    int PaymentItemId = 0;
};

/// Asks before crystals are spent on the season's next step.
class SeasonStepOpenDialogView final : public QuorDialogViewBase<SeasonStepOpenDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/bonuses/season_step_open_dialog";

    Stream<> OnClickIconButton() const;

private:
    void SetParameters(Shared<Parameter> param) override;

    Ref<QuorButton> _iconButton;
    Ref<UseItemCountCountentView> _useFreeCrystalContent;
    Ref<UseItemCountCountentView> _usePremiumCrystalContent;
    FIELDS(_iconButton, _useFreeCrystalContent, _usePremiumCrystalContent)
};

} // namespace Quor
