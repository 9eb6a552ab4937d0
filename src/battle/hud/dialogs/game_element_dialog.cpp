/*
 * Matches agents and their weapons' elements against the stage's weaknesses and shows the result
 * as icons. `ShowAgentElements` is a free function because the pause dialog fills its own icons
 * with it too; the element dialog adds a list of the weaknesses themselves.
 */
#include "battle/hud/dialogs/game_element_dialog.h"

#include "battle/units/player_unit.h"
#include "engine/ui/controls/button.h"
#include "protocol/models/inventory.h"
#include "widgets/icons/chara_icon_view.h"
#include "widgets/icons/element_icon_view.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(GameElementDialogView);

void ShowAgentElements(std::span<const Ref<CharaIconView>> icons, std::span<const Ref<PlayerUnit>> units,
                       std::span<const std::int64_t> weakAttributes) {
    // Runs over the icons, so units beyond the last icon are left out.
    for (std::size_t i = 0; i < icons.size(); ++i) {
        icons[i]->GetNode()->SetActive(i < units.size());
        if (i >= units.size()) {
            continue;
        }
        const PlayerUnit& unit = *units[i];
        // Without a weapon the attribute is 0, which is marked only if the list itself holds 0.
        const std::int64_t attribute = unit.UserEquipmentWeapon ? unit.UserEquipmentWeapon->Attribute : 0;
        // Asks only whether the attribute occurs, so duplicates in a joined list do no harm.
        const bool isWeak = std::ranges::count(weakAttributes, attribute) > 0;
        icons[i]->RefreshIcon(unit.Veyra, static_cast<LocalAppConst::AttributeType>(attribute), isWeak, isWeak);
    }
}

Stream<> GameElementDialogView::OnClickBackgroundButton() const {
    return _backgroundButton->OnClick();
}

Stream<> GameElementDialogView::OnClickDetailBackgroundButton() const {
    return _detailBackgroundButton->OnClick();
}

void GameElementDialogView::SetParameters(Shared<GameElementDialogParameter> param) {
    ShowAgentElements(_charaIconViews, param->PlayerUnits, param->WeakAttributes);
    std::vector<std::pair<LocalAppConst::AttributeType, bool>> weaknesses;
    for (const std::int64_t attribute : param->WeakAttributes) {
        weaknesses.emplace_back(static_cast<LocalAppConst::AttributeType>(attribute), /*isWeak=*/true);
    }
    _elementView->SetStageElementIcon(weaknesses);
}

} // namespace Quor
