/*
 * Fills the profile dialog from the agent's master row each time it is given a parameter.
 */
#include "outgame/characters/detail/chara_detail_introduction_dialog.h"

#include "engine/ui/graphics/text.h"
#include "masterdata/queries/agents.h"
#include "protocol/schema/veyras.h"
#include "rules/queries/texts.h"
#include "widgets/icons/chara_icon_view.h"

namespace Quor {

REGISTER_COMPONENT(CharaDetailIntroductionDialogView);

void CharaDetailIntroductionDialogView::SetParameters(Shared<CharaDetailIntroductionDialogParameter> param) {
    // Master data does not depend on ownership, so the profile can be shown for agents the player
    // lacks too.
    const MasterData::Veyra veyra = MasterUtility::GetVeyra(param->VeyraId);
    _portrait->RefreshIcon(veyra);
    _nameText->SetText(VeyraExtensions::GetName(veyra));
    _profileText->SetText(VeyraExtensions::GetProfile(veyra));
}

} // namespace Quor
