#pragma once

// The dialogs of those who offer a skill. A skill id of 0 means that there is none to offer.

#include "battle/hud/encounters/npc_dialog_view.h"

namespace Quor {

class Button;
class SkillIconView;

struct NPCAngelDialogParameter : DialogParameterBase {
    int NpcId = 0;
    int SkillId = 0;
};

/// Offers a skill (the answer is true) or healing (false).
class NPCAngelDialogView final : public NpcDialogViewBase<NPCAngelDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/battle/encounters/angel_dialog";

private:
    void SetParameters(Shared<NPCAngelDialogParameter> param) override;

    Ref<SkillIconView> _skillIconView;
    Ref<SkillIconView> _medicalIconView;
    FIELDS(_skillIconView, _medicalIconView)
};

struct NPCDevilDialogParameter : DialogParameterBase {
    int NpcId = 0;
    int PayMaxHp = 0;
    int ReceiveSkillId = 0;
};

/// Offers a skill for some of the party's maximum health.
class NPCDevilDialogView final : public NpcDialogViewBase<NPCDevilDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/battle/encounters/devil_dialog";

private:
    void Initialize() override;
    void SetParameters(Shared<NPCDevilDialogParameter> param) override;

    Ref<Text> _payMaxHpText;
    Ref<SkillIconView> _skillIconView;
    Ref<Button> _receiveButton;
    Ref<Button> _cancelButton;
    FIELDS(_payMaxHpText, _skillIconView, _receiveButton, _cancelButton)
};

struct NPCHermitDialogParameter : DialogParameterBase {
    int NpcId = 0;
    int SkillId = 0;
};

/// Offers a skill for an advertisement. The answer is true once that is watched, or a pass has stood in for it.
class NPCHermitDialogView final : public NpcDialogViewBase<NPCHermitDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/battle/encounters/hermit_dialog";

private:
    void Initialize() override;
    void SetParameters(Shared<NPCHermitDialogParameter> param) override;
    void SetButtonsInteractable(bool isInteractable);
    Task<> AdPlay();

    Ref<SkillIconView> _skillIconView;
    Ref<Button> _watchAdMovieButton;
    Ref<Node> _adIcon;
    Ref<Text> _adButtonText;
    Ref<Text> _adButtonExpositionText;
    Ref<Button> _closeButton;
    FIELDS(_skillIconView, _watchAdMovieButton, _adIcon, _adButtonText, _adButtonExpositionText, _closeButton)
};

} // namespace Quor
