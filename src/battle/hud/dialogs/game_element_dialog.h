#pragma once

#include "app/dialogs/quor_dialog_view.h"

#include <cstdint>
#include <span>
#include <vector>

namespace Quor {

class Button;
class CharaIconView;
class ElementEffectivenessView;
class PlayerUnit;

struct GameElementDialogParameter : DialogParameterBase {
    std::vector<Ref<PlayerUnit>> PlayerUnits;
    std::vector<std::int64_t> WeakAttributes;
};

/// Shows each agent with the element of its weapon, marked if that is one of `weakAttributes`. Spare icons are hidden.
void ShowAgentElements(std::span<const Ref<CharaIconView>> icons, std::span<const Ref<PlayerUnit>> units,
                       std::span<const std::int64_t> weakAttributes);

/// Tells the player the stage's weaknesses, and which agents strike at them.
class GameElementDialogView final : public QuorDialogViewBase<GameElementDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/battle/element_dialog";

    Stream<> OnClickBackgroundButton() const;
    Stream<> OnClickDetailBackgroundButton() const;
    /// Either of the two.
    Stream<> OnClickAnywhere() const { return OnClickBackgroundButton().Merge(OnClickDetailBackgroundButton()); }

private:
    void SetParameters(Shared<GameElementDialogParameter> param) override;

    Ref<Button> _backgroundButton;
    Ref<Button> _detailBackgroundButton;
    std::vector<Ref<CharaIconView>> _charaIconViews;
    Ref<ElementEffectivenessView> _elementView;
    FIELDS(_backgroundButton, _detailBackgroundButton, _charaIconViews, _elementView)
};

} // namespace Quor
