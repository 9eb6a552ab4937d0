/*
 * Offers the default voice and one icon for each voice item, locked or not. Clicks on owned voices
 * go directly to Choose, while a locked one first asks whether to visit the shop. Choose is the
 * one way to an answer: it fills the shared parameter, then sends the stream behind OnAnswer.
 */
#include "settings/setting_system_voice_dialog.h"

#include "app/dialogs/common_dialog.h"
#include "base/scope_guard.h"
#include "engine/ui/controls/button.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/resources.h"
#include "masterdata/system_voice.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/schema/items.h"
#include "protocol/schema/veyras.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/chara_icon_view.h"

#include <algorithm>

namespace Quor {
namespace {

using SystemVoiceConstants::DefaultSystemVoiceId;

// One owned item that carries the voice is enough to unlock it. A voice that no item carries
// counts as locked, since none_of is true when nothing matches.
bool IsLock(int systemVoiceId) {
    const auto owned = GetDataStore<UserItemsDataStore>();
    return std::ranges::none_of(MasterUtility::GetSystemVoiceItems(), [&](const MasterData::Item& item) {
        return item.Value1() == systemVoiceId && owned->GetUserItemByItemId(item.Id());
    });
}

} // namespace

REGISTER_COMPONENT(SettingSystemVoiceDialogView);

void SettingSystemVoiceDialogView::Initialize() {
    _systemVoiceDefaultButton->OnClick().Subscribe(this, [this] { Choose(DefaultSystemVoiceId); });
    for (const MasterData::Item& item : MasterUtility::GetSystemVoiceItems()) {
        // An item whose voice has no master row gets no button.
        if (const auto voice = MasterUtility::GetSystemVoiceById(item.Value1())) {
            CreateCharacterVoiceButton(item.Value1(), voice->VeyraId);
        }
    }
}

void SettingSystemVoiceDialogView::CreateCharacterVoiceButton(int systemVoiceId, int veyraId) {
    const Ref<CharaIconView> icon = Clone(_baseSystemVoiceCharacterButton, _content);
    icon->GetNode()->SetActive(true);
    icon->RefreshIcon(MasterUtility::GetVeyra(veyraId));
    icon->OnClickCharaIconButton().Subscribe(this, [this, systemVoiceId] { OnClickCharacter(systemVoiceId); });
    _systemVoiceButtons.push_back({systemVoiceId, icon});
}

void SettingSystemVoiceDialogView::SetParameters(Shared<SettingSystemVoiceDialogParameter> param) {
    const bool isDefault = param->SystemVoiceId == DefaultSystemVoiceId;
    // The default button is disabled while its voice is the current one; a character icon is only
    // given focus.
    _systemVoiceDefaultButton->Interactable = !isDefault;
    _defaultCheckMark->SetActive(isDefault);
    for (const auto& [systemVoiceId, icon] : _systemVoiceButtons) {
        // Ownership is looked up again here and on each click, not stored with the button, so a
        // newly gained voice needs no rebuild of the list.
        const bool isLock = IsLock(systemVoiceId);
        icon->SetLockIconActive(isLock);
        icon->SetGrayscale(isLock);
        icon->RefreshFocus(systemVoiceId == param->SystemVoiceId);
    }
}

void SettingSystemVoiceDialogView::OnClickCharacter(int systemVoiceId) {
    // While the question is open, clicks on all character icons are dropped, so a second question
    // cannot start.
    if (_isShowConfirmDialog) {
        return;
    }
    if (IsLock(systemVoiceId)) {
        ShowConfirmDialog();
    } else {
        Choose(systemVoiceId);
    }
}

Task<> SettingSystemVoiceDialogView::ShowConfirmDialog() {
    _isShowConfirmDialog = true;
    // Clears the flag on every way out, a refusal or an exception included; if it stayed set, the
    // icons would stop responding.
    const ScopeGuard answered([this] { _isShowConfirmDialog = false; });
    if (co_await CommonDialog::ShowConfirmDialog(TextManager::Get("system_voice_scroll_shop_confirm_title"),
                                                 TextManager::Get("system_voice_scroll_shop_confirm_message"), {},
                                                 Size::Small)) {
        // Passes back the voice already in the parameter, not the locked one. With voice 3 in use
        // and locked voice 7 clicked, a yes leaves SystemVoiceId at 3 and sets IsScrollShop. After
        // a no, nothing is sent and the player can go on choosing.
        Choose(_param->SystemVoiceId, /*isScrollShop=*/true);
    }
}

void SettingSystemVoiceDialogView::Choose(int systemVoiceId, bool isScrollShop) {
    _param->SystemVoiceId = systemVoiceId;
    // Both fields are written before Send, because a listener may read them at once. The flag is
    // overwritten each time, so an earlier true does not linger.
    _param->IsScrollShop = isScrollShop;
    _onClickSystemVoiceButton.Send();
}

} // namespace Quor
