#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class Button;
class Text;
class Toggle;

/// The two offers as they stand when it is made.
struct RecoveryActionPointDialogParameter : DialogParameterBase {
    RecoveryActionPointDialogParameter();

    /// Whether the points of an offer fit under the limit.
    bool IsRecoveryActionPoint() const;
    bool IsAdRecoveryActionPoint() const;

    int RecoveryActionPointCount;
    int RecoveryCrystalCount;
    int AdRecoveryActionPointCount;
    int RewardAdStock;
    bool IsEnough;
    /// Opened as the prompt on arrival.
    bool IsAlart = false;
};

/// Offers action points for crystals or for an advertisement. Its opener does the paying.
class RecoveryActionPointDialogView final : public QuorDialogViewBase<RecoveryActionPointDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/shell/recovery_action_point_dialog";

    enum class Choice { Back, Crystals, Advertisement };

    Stream<Choice> OnChoice() const;
    Subject<> OnOpenDialog;

private:
    void SetParameters(Shared<Parameter> param) override;
    Task<> OnOpen() override;
    Task<> OnClose() override;
    void RefreshView();

    Ref<Button> _recoveryButton;
    Ref<Text> _recoveryActionPointCountText;
    Ref<Text> _recoveryCrystalCountText;
    Ref<Button> _adRecoveryButton;
    Ref<Text> _rewardAdStockText;
    Ref<Text> _rewardAdActionPointCountText;
    Ref<Node> _adIcon;
    Ref<Text> _adText;
    /// Declines the prompt on arrival for the rest of the day.
    Ref<Toggle> _alertBoxChackButton;
    FIELDS(_recoveryButton, _recoveryActionPointCountText, _recoveryCrystalCountText, _adRecoveryButton,
           _rewardAdStockText, _rewardAdActionPointCountText, _adIcon, _adText, _alertBoxChackButton)
};

} // namespace Quor
