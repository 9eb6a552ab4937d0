/*
 * Opens the dialog that announces a new agent and fills in its name, portrait and voice. Show
 * wraps the id in the parameter and hands back the dialog's task, which a caller can await.
 */
#include "outgame/characters/chara_unlock_result_dialog.h"

#include "app/dialogs/custom_dialog.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/agents.h"
#include "masterdata/system_voice.h"
#include "protocol/schema/veyras.h"
#include "rules/queries/texts.h"
#include "sound/sound_manager.h"
#include "widgets/characters/character_texture_view.h"

namespace Quor {

REGISTER_COMPONENT(CharaUnlockResultDialogView);

Task<> CharaUnlockResultDialogView::Show(int veyraId) {
    return CustomDialog<CharaUnlockResultDialogView>::Show(Share(Parameter{.CharacterId = veyraId}));
}

void CharaUnlockResultDialogView::SetParameters(Shared<CharaUnlockResultDialogParameter> param) {
    _unlockCharacterNameText->SetText(VeyraExtensions::GetName(MasterUtility::GetVeyra(param->CharacterId)));
}

Task<> CharaUnlockResultDialogView::OnOpen() {
    // Loading is started ahead of the base class's opening step, so the portrait need not wait for
    // it.
    _characterTexture->LoadCharacter(_param->CharacterId, true);
    co_await QuorDialogViewBase::OnOpen();
    // The voice comes after the base class's opening step has completed.
    SoundManager::Instance()->PlaySystemVoice(SystemVoiceConstants::SystemVoiceType::VeyraGetVoice);
}

} // namespace Quor
