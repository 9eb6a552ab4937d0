#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class Button;
class CharaIconView;

/// The voice that the dialog starts with. It writes the player's choice here.
struct SettingSystemVoiceDialogParameter : DialogParameterBase {
    int SystemVoiceId = 0;
    /// The player wants to see a locked voice in the shop.
    bool IsScrollShop = false;
};

/// Lets the player choose the default voice for the menus, or that of an agent whose voice they own.
class SettingSystemVoiceDialogView final : public QuorDialogViewBase<SettingSystemVoiceDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/settings/setting_system_voice_dialog";

    /// True when a voice is chosen or the shop is asked for, and false for the close button.
    Stream<bool> OnAnswer() const { return YesOrNo(_onClickSystemVoiceButton); }
    /// It gets its lock and its mark at the next opening.
    void CreateCharacterVoiceButton(int systemVoiceId, int veyraId);

private:
    struct CharacterButton {
        int SystemVoiceId = 0;
        Ref<CharaIconView> Icon;
    };

    void Initialize() override;
    void SetParameters(Shared<SettingSystemVoiceDialogParameter> param) override;
    void OnClickCharacter(int systemVoiceId);
    Task<> ShowConfirmDialog();
    void Choose(int systemVoiceId, bool isScrollShop = false);

    Ref<Button> _systemVoiceDefaultButton;
    Ref<Node> _defaultCheckMark;
    Ref<Node> _content;
    Ref<CharaIconView> _baseSystemVoiceCharacterButton;
    FIELDS(_systemVoiceDefaultButton, _defaultCheckMark, _content, _baseSystemVoiceCharacterButton)

    std::vector<CharacterButton> _systemVoiceButtons;
    Subject<> _onClickSystemVoiceButton;
    bool _isShowConfirmDialog = false;
};

} // namespace Quor
