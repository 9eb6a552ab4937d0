/*
 * Declares the result dialog and the parameter it opens with. Just the ability's id is handed over
 * and the level is read from the player's record, so that record must hold the new level before
 * the dialog opens.
 */
#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class AbilityIconView;
class Text;

struct ReinforceAbilityResultDialogParameter : DialogParameterBase {
    int ReinforcedAbilityId = 0;
};

/// Shows what an ability does now, and what it did before it rose.
class ReinforceAbilityResultDialogView final : public QuorDialogViewBase<ReinforceAbilityResultDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/abilities/reinforce_ability_result_dialog";

private:
    void SetParameters(Shared<ReinforceAbilityResultDialogParameter> param) override;

    Ref<Text> _abilityNameText;
    Ref<AbilityIconView> _iconView;
    Ref<Text> _beforeDescriptionText;
    Ref<Node> _arrowObject;
    Ref<Text> _afterDescriptionText;
    FIELDS(_abilityNameText, _iconView, _beforeDescriptionText, _arrowObject, _afterDescriptionText)
};

} // namespace Quor
