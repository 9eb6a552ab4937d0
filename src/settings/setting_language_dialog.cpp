/*
 * Builds one toggle for each offered language in the master data and keeps them by code. The
 * toggles are made in Initialize, so SetParameters only has to mark the one whose code matches. A
 * pick goes straight into the shared parameter.
 */
#include "settings/setting_language_dialog.h"

#include "masterdata/queries/constants.h"
#include "masterdata/queries/resources.h"
#include "protocol/schema/languages.h"
#include "settings/choice_button.h"

namespace Quor {
namespace {

// A zero constant hides English alone; with any other value each listed language is offered.
bool IsOffered(const std::string& code) {
    return MasterUtility::GetConstInt("language_eng") != 0 ||
           code != MasterUtility::GetLocalConstString("language_english");
}

} // namespace

REGISTER_COMPONENT(SettingLanguageDialogView);

void SettingLanguageDialogView::Initialize() {
    for (const MasterData::Language& language : MasterUtility::GetLanguageList()) {
        if (IsOffered(language.LanguageCode())) {
            AddLanguageButton(language.LanguageCode(), language.Description());
        }
    }
}

void SettingLanguageDialogView::AddLanguageButton(const std::string& code, const std::string& name) {
    const Ref<Toggle> button = Clone(_baseButtonObject, _contant);
    button->GetNode()->Name = "language_" + code;
    // The clone is switched on here, so the template button itself can stay inactive.
    button->GetNode()->SetActive(true);
    ChoiceButton::SetButtonText(button, name);
    ChoiceButton::OnChosen(button).Subscribe(this, [this, code] { _param->SelectLanguage = code; });
    // Codes need to be unique: a second button with the same code would take this entry, and
    // SetParameters would no longer mark the first.
    _selectLanguageButtons[code] = button;
}

void SettingLanguageDialogView::SetParameters(Shared<SettingLanguageDialogParameter> param) {
    for (const auto& [code, button] : _selectLanguageButtons) {
        button->SetOnSilently(code == param->SelectLanguage);
    }
}

} // namespace Quor
