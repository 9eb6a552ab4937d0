#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class Button;
class Slider;
class Text;

/// The first question before an account is deleted. Yes, which a slider unlocks, leads to the second on the title.
class SettingAccountDeleteDialogView final : public QuorDialogViewBase<> {
public:
    static constexpr std::string_view PrefabPath = "ui/settings/setting_account_delete_dialog";

private:
    void Initialize() override;
    void SetParameters(Shared<Parameter> param) override;
    void CheckSliderValue(float value);
    static void OnClickPositive();

    Ref<Button> _positiveButton;
    Ref<Text> _idText;
    Ref<Slider> _slider;
    Ref<Node> _handleEndImage;
    FIELDS(_positiveButton, _idText, _slider, _handleEndImage)
};

} // namespace Quor
