#pragma once

#include "app/dialogs/quor_dialog_view.h"

#include <map>

namespace Quor {

class Toggle;

struct SettingLanguageDialogParameter : DialogParameterBase {
    /// The code that the dialog starts with. It writes the player's pick here.
    std::string SelectLanguage;
};

/// Lets the player pick a language. The opener applies it.
class SettingLanguageDialogView final : public QuorDialogViewBase<SettingLanguageDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/settings/setting_language_dialog";

private:
    void Initialize() override;
    void SetParameters(Shared<SettingLanguageDialogParameter> param) override;
    void AddLanguageButton(const std::string& code, const std::string& name);

    Ref<Node> _contant;
    Ref<Toggle> _baseButtonObject;
    FIELDS(_contant, _baseButtonObject)

    /// By language code.
    std::map<std::string, Ref<Toggle>> _selectLanguageButtons;
};

} // namespace Quor
