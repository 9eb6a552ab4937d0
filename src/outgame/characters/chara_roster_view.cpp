/*
 * Keeps a scrollable list of agent icons in step with the player's records. CreateVeyraIcons
 * rebuilds the list, while RefreshIcons and RefreshMarks repaint the icons already there. Clicks
 * leave through OnClickIcon as agent ids, and IconOf and Reveal find an icon by the same id.
 */
#include "outgame/characters/chara_roster_view.h"

#include "engine/ui/controls/scroll_view.h"
#include "engine/ui/layout/rect_transform.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/tables.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/schema/veyras.h"
#include "rules/agents/character_utility.h"
#include "rules/queries/terms.h"
#include "widgets/icons/chara_icon_view.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(CharaRosterView);

namespace {

void ShowAgent(Ref<CharaIconView> icon, const MasterData::Veyra& veyra, bool isInteractableOnLock) {
    const auto owned = CharacterUtility::GetUserVeyra(veyra.Id());
    icon->RefreshIcon(owned, veyra, true, false, isInteractableOnLock, 0, true);
    icon->SetLockIconActive(!owned);
}

// An owned agent stays listed after its sale period; the period and country check matters just for
// the others.
bool IsListed(const MasterData::Veyra& veyra) {
    return CharacterUtility::GetUserVeyra(veyra.Id()) ||
           MasterUtility::IsCheckLimitTimeAndCountry(veyra.StartAt(), veyra.EndAt(), veyra.EventManagementId());
}

} // namespace

void CharaRosterView::CreateVeyraIcons() {
    ClearContents();
    const auto listed = MasterUtility::GetTable<MasterData::Veyras>().Where(IsListed);
    for (const auto& veyra : CharacterUtility::SortVeyraList(listed, GetDataStore<UserVeyrasDataStore>()->List)) {
        const Ref<CharaIconView> icon = Clone(_charaIconOrigin, _charaContentArea);
        icon->GetNode()->Name = "agent" + std::to_string(veyra.Id());
        icon->GetNode()->SetActive(true);
        ShowAgent(icon, veyra, true);
        // Captures the id by value, as the loop's row need not outlive the iteration.
        icon->OnClickCharaIconButton().Subscribe(this, [this, veyraId = veyra.Id()] { OnClickIcon.Send(veyraId); });
        _charaContentList.push_back(icon);
    }
}

void CharaRosterView::ClearContents() {
    // The exchange empties the member before the loop starts, so nothing reached from here can
    // find an icon that is about to go. Each node is also hidden first, so it is out of sight
    // whenever its destruction takes effect.
    for (const Ref<CharaIconView>& icon : std::exchange(_charaContentList, {})) {
        icon->GetNode()->SetActive(false);
        icon->GetNode()->Destroy();
    }
}

// Repaints in place without filtering or sorting again. An agent bought since the last
// CreateVeyraIcons loses its lock here but keeps its old position.
void CharaRosterView::RefreshIcons(bool isInteractableOnLock) {
    for (const Ref<CharaIconView>& icon : _charaContentList) {
        ShowAgent(icon, MasterUtility::GetVeyra(icon->VeyraId()), isInteractableOnLock);
    }
}

void CharaRosterView::RefreshMarks(const EquipModel::Deck& party, const std::vector<int>& focusIds) {
    for (const Ref<CharaIconView>& icon : _charaContentList) {
        // An agent is in focus when its id occurs in focusIds at least once, so duplicates do no
        // harm.
        icon->RefreshFocus(std::ranges::count(focusIds, icon->VeyraId()) > 0);
        icon->RefreshDeckCurrentNo(party.PlaceOf(icon->VeyraId()));
    }
}

Ref<CharaIconView> CharaRosterView::IconOf(int veyraId) const {
    const auto found =
        std::ranges::find_if(_charaContentList, [&](const auto& icon) { return icon->VeyraId() == veyraId; });
    return found != _charaContentList.end() ? *found : nullptr;
}

void CharaRosterView::Reveal(int veyraId) {
    if (const Ref<CharaIconView> icon = IconOf(veyraId)) {
        // Going back to the start first makes the final position independent of how far the player
        // had scrolled. An agent that is not listed leaves the scroll untouched.
        _scrollRect->SetOffset({});
        _scrollRect->Reveal(icon->GetComponent<RectTransform>());
    }
}

} // namespace Quor
