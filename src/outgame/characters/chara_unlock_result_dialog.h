#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class CharacterTextureView;
class Text;

struct CharaUnlockResultDialogParameter : DialogParameterBase {
    /// An agent's id.
    int CharacterId = 0;
};

/// Announces an agent that has just joined.
class CharaUnlockResultDialogView final : public QuorDialogViewBase<CharaUnlockResultDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/characters/chara_unlock_result_dialog";

    /// Finishes when the player has closed it.
    static Task<> Show(int veyraId);

private:
    void SetParameters(Shared<CharaUnlockResultDialogParameter> param) override;
    Task<> OnOpen() override;

    Ref<Text> _unlockCharacterNameText;
    Ref<CharacterTextureView> _characterTexture;
    FIELDS(_unlockCharacterNameText, _characterTexture)
};

} // namespace Quor
