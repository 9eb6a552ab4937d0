/*
 * Declares a read-only dialog whose opener passes just an agent id, from which the view fills its
 * portrait and texts.
 */
#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class CharaIconView;
class Text;

struct CharaDetailIntroductionDialogParameter : DialogParameterBase {
    // Set by the opener to the agent in focus; the default is no usable id.
    int VeyraId = 0;
};

/// An agent's profile.
class CharaDetailIntroductionDialogView final : public QuorDialogViewBase<CharaDetailIntroductionDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/characters/chara_detail_introduction_dialog";

private:
    void SetParameters(Shared<CharaDetailIntroductionDialogParameter> param) override;

    Ref<CharaIconView> _portrait;
    Ref<Text> _nameText;
    Ref<Text> _profileText;
    FIELDS(_portrait, _nameText, _profileText)
};

} // namespace Quor
