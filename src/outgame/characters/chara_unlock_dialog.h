#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class Button;
class CharacterTextureView;
class CharaPriceView;
class Text;
class UseItemCountCountentView;

struct CharaUnlockDialogParameter : DialogParameterBase {
    /// An agent's id.
    int CharacterId = 0;
};

/// Shows an agent and what it costs. The opener does the buying.
class CharaUnlockDialogView final : public QuorDialogViewBase<CharaUnlockDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/characters/chara_unlock_dialog";

    /// True for the unlock button, and false for the ways back.
    Stream<bool> OnAnswer() const;

    /// By the total of free and paid currency: the server settles which of them it takes.
    bool IsEnough() const { return _isEnough; }
    bool IsCrystal() const { return _isCrystal; }

private:
    void SetParameters(Shared<CharaUnlockDialogParameter> param) override;
    Task<> OnOpen() override;

    Ref<Button> _unlockButton;
    Ref<CharaPriceView> _price;
    Ref<Text> _unlockCharacterNameText;
    Ref<CharacterTextureView> _characterTexture;
    Ref<Node> _useCrystalArea;
    Ref<UseItemCountCountentView> _usePremiumCrystalContent;
    Ref<UseItemCountCountentView> _useFreeCrystalContent;
    FIELDS(_unlockButton, _price, _unlockCharacterNameText, _characterTexture, _useCrystalArea,
           _usePremiumCrystalContent, _useFreeCrystalContent)

    bool _isEnough = false;
    bool _isCrystal = false;
};

} // namespace Quor
