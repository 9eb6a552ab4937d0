/*
 * Keeps one opening of a character dialog: Introduce clears the old answer, OnOpen freezes time
 * once the base has opened, and Answer waits for the stored choice. It also settles whether an
 * advertisement or a pass has earned a reward.
 */
#include "battle/hud/encounters/npc_dialog_view.h"

#include "app/game_manager.h"
#include "battle/flow/battle_model.h"
#include "engine/scene/lookup.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/stages.h"
#include "protocol/schema/npcs.h"
#include "purchases/ads_manager.h"
#include "widgets/characters/character_texture_view.h"

namespace Quor {

NpcDialogView::NpcDialogView() = default;

Task<bool> NpcDialogView::Answer() {
    co_await WaitUntil([this] { return _answer.has_value(); });
    co_return *_answer;
}

void NpcDialogView::Introduce(int npcId) {
    _npcId = npcId;
    _answer.reset();
    _npcNameText->SetKey(MasterUtility::GetNpc(npcId).Name());
    _characterTexture->Hide();
}

void NpcDialogView::GiveAnswer(bool isTaken) {
    // An answer already stored wins: after true, a late false still leaves true.
    _answer = _answer.value_or(isTaken);
}

Task<> NpcDialogView::OnOpen() {
    co_await QuorDialogView::OnOpen();
    GameManager::StopTimeScale();
    _characterTexture->Show();
    co_await _characterTexture->LoadNPC(_npcId, true);
}

Task<> NpcDialogView::OnClose() {
    GameManager::ResetTimeScale();
    return QuorDialogView::OnClose();
}

Task<bool> WatchOrSkipAd(AdsPlace place) {
    const auto [isEarned, isSkipAd] = co_await AdsManager::Instance()->SkipOrShowAD(place);
    // Only a skipped advertisement needs the second request; a watched one counts by isEarned
    // alone.
    co_return isEarned && (!isSkipAd || co_await FindComponent<BattleModel>()->RequestGetAdSkipPass());
}

} // namespace Quor
