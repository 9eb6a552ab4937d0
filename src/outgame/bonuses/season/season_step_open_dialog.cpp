/*
 * Shows what the next season step costs and hands the click on the priced button to the opener,
 * which does the spending itself.
 */
#include "outgame/bonuses/season/season_step_open_dialog.h"

#include "app/assets/icon_loader.h"
#include "app/controls/item_rows.h"
#include "app/controls/quor_button.h"
#include "app/game_manager.h"
#include "base/format.h"
#include "framework/utility/utility.h"
#include "rules/queries/player_holdings.h"

namespace Quor {

REGISTER_COMPONENT(SeasonStepOpenDialogView);

// Only a balance below the cost turns the text red: for a cost of 50, a player with 50 sees a
// plain "x50" and one with 49 a red one.
std::string CrystalCostText(int cost) {
    return Format(MasterUtility::GetCurrency(/*isGold=*/false) < cost ? "<color=red>x{0}</color>" : "x{0}", cost);
}

Stream<> SeasonStepOpenDialogView::OnClickIconButton() const {
    return _iconButton->OnClick();
}

void SeasonStepOpenDialogView::SetParameters(Shared<Parameter> param) {
    _iconButton->SetText(CrystalCostText(param->Cost));
    ShowCrystalUse(*_useFreeCrystalContent, *_usePremiumCrystalContent, param->Cost,
                   Utility::IsPaidCrystal(param->PaymentItemId));
    if (!param->Icon.empty()) {
        GameManager::IconLoader().LoadItemIcon(_iconButton->IconImage(), param->Icon);
    }
}

} // namespace Quor
