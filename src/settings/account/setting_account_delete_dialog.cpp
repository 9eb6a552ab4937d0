/*
 * Puts a slider in front of account deletion: the positive button works only while the slider is
 * at its end. The click deletes nothing itself; it sets a flag in GameManager and goes to the
 * title scene.
 */
#include "settings/account/setting_account_delete_dialog.h"

#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/slider.h"
#include "engine/ui/graphics/text.h"
#include "persistence/stores/user_data_store.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(SettingAccountDeleteDialogView);

void SettingAccountDeleteDialogView::Initialize() {
    _idText->SetText(
        Format(TextManager::GetUiText("DeleteAccountIDText"), GetDataStore<UserDataStore>()->ViewId.Value()));
    _positiveButton->OnClick().Subscribe(this, OnClickPositive);
    _slider->Value().Subscribe(this, [this](float value) { CheckSliderValue(value); });
}

void SettingAccountDeleteDialogView::SetParameters(Shared<Parameter> param) {
    // An earlier slide does not carry over to new parameters.
    _slider->SetValue(0);
}

void SettingAccountDeleteDialogView::CheckSliderValue(float value) {
    // At 0.99 the button is still off, and sliding back from 1 turns it off again.
    const bool isAtEnd = value >= 1;
    _positiveButton->Interactable = isAtEnd;
    _handleEndImage->SetActive(!isAtEnd);
}

void SettingAccountDeleteDialogView::OnClickPositive() {
    // Set before the scene change, so that it is in place when the title starts.
    GameManager::SetDisplayDeleteAccountDialog(true);
    GameManager::ChangeScene(SceneName::Title);
}

} // namespace Quor
