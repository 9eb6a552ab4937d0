/*
 * Runs a meeting with a character on the field, from the player's touch to the return of its node
 * to the pool. Contact lets one touch through and starts Meet, which waits for a quiet moment,
 * seeds the lottery and hands over to the offer for the character's type. An offer opens its
 * dialog, applies the answer to the player and closes it. Exit then runs the callback from
 * Initialize and frees the battle for the next meeting, even when no offer was made.
 */
#include "battle/hud/encounters/npc.h"

#include "app/dialogs/custom_dialog.h"
#include "battle/buffs/current_player.h"
#include "battle/flow/battle_manager.h"
#include "battle/flow/effects/effect_manager.h"
#include "battle/flow/pools/battle_pool_manager.h"
#include "battle/hud/encounters/merchant/npc_merchant_dialog.h"
#include "battle/hud/encounters/npc_skill_dialogs.h"
#include "battle/hud/encounters/roulette/roulette_dialog.h"
#include "battle/units/player/skill_offer.h"
#include "engine/physics/collider.h"
#include "engine/reactive/streams.h"
#include "framework/extensions/number_extensions.h"
#include "framework/utility/utility.h"
#include "masterdata/queries/stages.h"
#include "protocol/local_app_const.h"
#include "rules/buff_utility.h"
#include "rules/queries/terms.h"
#include "widgets/dialogs/quor_dialog_utility.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(NPC);

namespace {

using LocalAppConst::GiftType;

/// The server hands out items itself, at the end of the stage. This only feeds the display and the result.
void CountItemWon(BattleManager& battle, const MasterData::Roulette& prize) {
    if (Utility::IsCurrencyGold(prize.Gift())) {
        // The running total is kept in the battle and passed on whole, so two wins of 100 and 50
        // report 150 the second time.
        battle.HitRouletteGoldValue += prize.GiftValue();
        battle.SetAcquiredGold(battle.HitRouletteGoldValue, true);
    } else if (Utility::IsCurrencyCrystal(prize.Gift())) {
        battle.HitCrystalValue += prize.GiftValue();
    } else if (prize.Gift() == LocalAppConst::ItemId::RouletteItemId) {
        battle.HitRouletteCoinValue += prize.GiftValue();
    }
}

/// True when the server owes the player something.
bool GrantPrize(Player& player, const RouletteWheel& wheel) {
    const MasterData::Roulette& prize = wheel.Hit();
    switch (prize.GiftType()) {
    case GiftType::Item:
        // A hit that is not the server's is left out of the counts, yet the prize still makes this
        // function return true.
        if (wheel.IsServersHit) {
            CountItemWon(*BattleManager::Instance(), prize);
        }
        return true;
    case GiftType::Skill:
        // Skills and healing take effect here and now, so they leave nothing for the server to
        // hand out.
        player.AddSkillInfoToVeyras(prize.Gift());
        break;
    case GiftType::RecoveryHp:
        player.RecoveryByMaxHpRate(prize.GiftValue());
        break;
    }
    return false;
}

} // namespace

void NPC::Initialize(int npcId, AppearType appearType, std::function<void()> postExitNPC) {
    _npc = MasterUtility::GetNpc(npcId);
    _appearType = appearType;
    _postExitNPC = std::move(postExitNPC);
    // Nodes come from a pool and return to it with the flag and the collider off after a meeting.
    // Both must be set again, or the next character could not be touched.
    _isCheckPlayer = true;
    _collider->SetEnabled(true);
}

int NPC::GetNpcSingleRandomSkill(int npcId) {
    // `ValueB` is the skill group for the characters that use this function. The hermit keeps its
    // group in `ValueA` and calls GetGroupRandomSkill directly.
    return GetGroupRandomSkill(MasterUtility::GetNpc(npcId).ValueB());
}

int NPC::GetGroupRandomSkill(int group) {
    return SkillOffer::GetWeightRandomSkillId(*CurrentPlayer(), group);
}

int NPC::GetDevilPrice(int maxHp, int rate) {
    // The rate is given in thousandths, so 300 stands for 0.3.
    const int price = BuffUtility::GetBuffedValue(maxHp, ThousandthRateToFloat(rate), true);
    // Leaves the player at least 1 of the maximum: with 500, a computed price of 600 becomes 499.
    // A negative result becomes 0, and so does the price for a maximum of 1.
    return std::max(0, std::min(maxHp - 1, price));
}

void NPC::Contact(Ref<Collider> other) {
    const Ref<Player> player = other->GetComponent<Player>();
    // A special move may only fly past.
    if (player && !player->IsSpecialAttackProcess && std::exchange(_isCheckPlayer, false)) {
        _collider->SetEnabled(false);
        Meet(player);
    }
}

// Takes the player by value, because the coroutine goes on after Contact and its local variable
// are gone.
Task<> NPC::Meet(Ref<Player> player) {
    const Ref<BattleManager> battle = BattleManager::Instance();
    // `IsNPCEvent` makes meetings take turns: a second character touched during an offer waits
    // here until Exit of the first clears it.
    co_await WaitWhile([battle, player] {
        return player->IsAddSkillDirection || player->IsSpecialAttackProcess || battle->IsNPCEvent ||
               QuorDialogUtility::IsOpen();
    });
    // While a stage is being set up the offer is skipped, but Exit still has to run for the
    // callback and the pool.
    if (!battle->IninitializingStage) {
        battle->CanPause = false;
        battle->IsNPCEvent = true;
        // So that a resumed battle makes the same offer.
        battle->SeedLottery.SetChildSeed(
            {_npc.Id(), static_cast<int>(_appearType), battle->Stage.Id(), battle->ChapterId});
        co_await MakeOffer(player);
        battle->SeedLottery.ResetChildSeed();
    }
    co_await Exit();
}

Task<> NPC::MakeOffer(Ref<Player> player) {
    // Passes on the task of the chosen offer without being a coroutine itself. A type without a
    // case makes no offer.
    switch (_npc.Type()) {
    case NPCType::Angel:
        return OfferBlessing(player);
    case NPCType::Devil:
        return OfferPact(player);
    case NPCType::Hermit:
        return OfferLesson(player);
    case NPCType::Merchant:
        return OfferWares();
    case NPCType::Roulette:
    case NPCType::EventRoulette:
        return OfferSpins(player);
    }
    return {};
}

Task<> NPC::Exit() {
    EffectManager::Instance()->ShowEffect("eff_npc_appear", GetNode()->Position());
    co_await Streams::NextFrame();
    // The callback is taken out before it is called, so it runs once, and one that it sets anew is
    // not wiped.
    if (const auto postExit = std::exchange(_postExitNPC, {})) {
        postExit();
    }
    const Ref<BattleManager> battle = BattleManager::Instance();
    battle->CanPause = true;
    battle->IsNPCEvent = false;
    // Comes last, since the pool may hand the node to another character from here on.
    BattlePoolManager::Instance()->Return(PoolType::Npc, GetNode());
}

Task<> NPC::OfferBlessing(Ref<Player> player) {
    // Drawn once before the dialog opens, so the skill shown is the skill given.
    const int skillId = GetNpcSingleRandomSkill(_npc.Id());
    const auto dialog = co_await CustomDialog<NPCAngelDialogView>::Open(
        Share(NPCAngelDialogParameter{.NpcId = _npc.Id(), .SkillId = skillId}));
    if (co_await dialog->Answer()) {
        player->AddSkillInfoToVeyras(skillId);
    } else {
        // Refusing the skill is not a loss: the player is healed instead, at the rate in `ValueA`.
        player->RecoveryByStartHpRate(_npc.ValueA());
    }
    co_await dialog->Close();
}

Task<> NPC::OfferPact(Ref<Player> player) {
    // The price is fixed before the skill is added, so a skill that changes the maximum does not
    // change what was agreed.
    const int price = GetDevilPrice(player->GetMaxHp(), _npc.ValueA());
    const int skillId = GetNpcSingleRandomSkill(_npc.Id());
    const auto dialog = co_await CustomDialog<NPCDevilDialogView>::Open(
        Share(NPCDevilDialogParameter{.NpcId = _npc.Id(), .PayMaxHp = price, .ReceiveSkillId = skillId}));
    // A level-up since the devil came may have used up its last skill. Nothing is paid for nothing.
    if (co_await dialog->Answer() && skillId > 0) {
        player->AddSkillInfoToVeyras(skillId);
        player->DecreaseMaxHp(price);
    }
    co_await dialog->Close();
}

Task<> NPC::OfferLesson(Ref<Player> player) {
    const int skillId = GetGroupRandomSkill(_npc.ValueA());
    const auto dialog = co_await CustomDialog<NPCHermitDialogView>::Open(
        Share(NPCHermitDialogParameter{.NpcId = _npc.Id(), .SkillId = skillId}));
    if (co_await dialog->Answer() && skillId > 0) {
        player->AddSkillInfoToVeyras(skillId);
    }
    co_await dialog->Close();
}

Task<> NPC::OfferWares() {
    const auto param = Share(NPCMerchantDialogParameter{
        .NpcId = _npc.Id(),
        .AppearType = _appearType,
        .ShopPackList = MasterUtility::GetShopPackList(_npc.ValueB()),
    });
    // The purchases are made inside the dialog, so its answer only marks the end of the visit and
    // is not used.
    co_await CustomDialog<NPCMerchantDialogView>::Show(param, &NPCMerchantDialogView::Answer);
}

Task<> NPC::OfferSpins(Ref<Player> player) {
    const auto param = MakeShared<RouletteDialogParameter>(_npc, _appearType);
    // Without prizes there is no wheel to show, and the battle is not told of a closed dialog.
    if (param->Prizes.empty()) {
        co_return;
    }
    const auto dialog = co_await CustomDialog<RouletteDialogView>::Open(param);
    int spinCount = 0;
    bool isItemWon = false;
    while (co_await dialog->OnSpinAnswer()) {
        // `|=` calls GrantPrize on each pass, where a short-circuiting `||` would skip later
        // prizes once an item is won. The first spin uses wheel 0 and the next wheel 1, so there
        // must be a wheel for each spin allowed.
        isItemWon |= GrantPrize(*player, param->Wheels.at(spinCount++));
        if (!param->CanOpenRewardAd()) {
            break;
        }
        dialog->OpenRewardAdRoulette();
    }

    // The server also keeps the stock of advertisement spins.
    const bool isCallNpcApi = isItemWon || spinCount > 1;
    // The spin count goes into the place for its kind of appearance, and the other place stays
    // empty. It is 0 when the player leaves without spinning.
    if (_appearType == AppearType::Wave) {
        BattleManager::Instance()->ClosedNPCDialog(isCallNpcApi, spinCount, std::nullopt);
    } else {
        BattleManager::Instance()->ClosedNPCDialog(isCallNpcApi, std::nullopt, spinCount);
    }
    co_await dialog->Close();
}

} // namespace Quor
