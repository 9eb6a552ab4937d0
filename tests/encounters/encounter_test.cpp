/*
 * Plays the meetings with the characters that visit a stage, tapping through their dialogs as a
 * player would. A test calls StartWith to reach a stage where the character is due, Meet to spawn
 * it and walk up to it, then taps its choice and calls AwaitDeparture. A meeting stops game time
 * and forbids pausing, and the departure must undo both. Offers and sales are saved with the
 * battle, so several tests kill it, start the arena again and expect the same state. Skills, hit
 * points and currency are read before and after, because the account already holds some.
 */
#include "app/android_back_key_manager.h"
#include "battle/buffs/buff_manager.h"
#include "battle/hud/encounters/npc.h"
#include "engine/audio/mixer.h"
#include "engine/scene/lookup.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "persistence/stores/api_access_data_store.h"
#include "persistence/stores/user_data_store.h"
#include "platform/services/reachability.h"
#include "protocol/schema/roulettes.h"
#include "protocol/schema/shop_packs.h"
#include "protocol/schema/skills.h"
#include "protocol/schema/stages.h"
#include "purchases/ads_manager.h"
#include "rules/queries/player_holdings.h"
#include "rules/queries/skills.h"
#include "tests/support/battle_test.h"
#include "widgets/dialogs/quor_dialog_utility.h"
#include "widgets/icons/skill_icon_view.h"

#include <algorithm>
#include <set>

namespace Quor {
namespace {

// The values are compared with NpcId in the stage table, so the order here matters: Angel is 1 and
// FestivalJester 6.
enum NpcId { Angel = 1, Devil, Jester, Merchant, Hermit, FestivalJester };

constexpr int Gold = 100003;
constexpr int Crystal = 100002;
constexpr int Slime = 1001;

class EncounterTest : public BattleTest {
protected:
    /// Goes to the first stage in which that character is due, and keeps the enemies out of it.
    void StartWith(NpcId npcId) {
        const auto stage =
            MasterUtility::GetTable<MasterData::Stages>().First(&MasterData::Stage::NpcId, static_cast<int>(npcId));
        // Has to happen here because advertisements cannot start without it, as a test further
        // down shows.
        AdsManager::Instance()->Initialize();
        UseEnemies({Slime});
        StartBattle(stage.ChapterId());
        DismissElementNotice();
        // Stages are ended one by one, and each may open a notice. A fatal failure in
        // GoToNextStage has to leave this loop as well, or the stage number might never rise and
        // the loop would go on for ever.
        while (Battle()->CurrentStage < stage.StageNumber()) {
            ASSERT_NO_FATAL_FAILURE(GoToNextStage());
            DismissElementNotice();
        }
        Wake();
        PlacePlayer(Vector3::Zero);
        ASSERT_TRUE(RunUntil([] { return !Enemies().empty(); }));
        // Switched off rather than defeated; the angel's test switches it on again to play the
        // wave to its end.
        Enemies().at(0)->SetActive(false);
    }

    static void DismissElementNotice() {
        // The notice does not come in all cases, so a second without one is no failure.
        if (RunWithin(1, QuorDialogUtility::IsOpen)) {
            Tap("detailBackgroundButton");
            RunUntil([] { return !QuorDialogUtility::IsOpen(); });
        }
    }

    static void GoToNextStage() {
        const int next = Battle()->CurrentStage + 1;
        Battle()->EndStage();
        ASSERT_TRUE(RunUntil([&] { return Battle()->CurrentStage == next && !Battle()->IninitializingStage; }));
    }

    /// Brings the stage's character in, and puts the player next to it.
    void Meet() {
        const MasterData::Npc npc = MasterUtility::GetNpc(Battle()->Stage.NpcId());
        // Creates the entry only if there is none yet, so a Meet after a restart finds the old
        // offer instead of drawing a new one.
        Battle()->LocalNpcData->CreateIfNoData(npc.Id(), NpcAppearType::Stage);
        RunUntilDone(Battle()->SpawnManager->SpawnNPC(npc, NpcAppearType::Stage, [this] { ++Departures; }));
        WalkUp();
    }

    void WalkUp() {
        // Starts 2 units short and steers up, because walking into the character opens the
        // meeting. It has begun once the time scale is 0; the loop's frames still run then, which
        // lets the dialog settle before anything is tapped.
        PlacePlayer(FindComponent<NPC>()->GetNode()->Position() - Vector3{0, 0, 2});
        Loop::RunSeconds(1);
        Shot("field_" + std::to_string(Battle()->Stage.NpcId()));
        Steer(Vector2::Up);
        ASSERT_TRUE(RunUntil([] { return Time::Scale() == 0; }));
        LetGo();
        Loop::RunFrames(30);
        EXPECT_FALSE(Battle()->CanPause);
    }

    static void AwaitDeparture() {
        ASSERT_TRUE(RunUntil([] { return !Battle()->IsNPCEvent; }));
        EXPECT_TRUE(Battle()->CanPause);
        EXPECT_EQ(Time::Scale(), 1);
        EXPECT_FALSE(FindComponent<NPC>());
    }

    static bool IsShown(std::string_view name) { return Inspection::Find(name).has_value(); }
    static int OfferedSkill() {
        // Taking the highest id gives the same card whatever order the views are found in. At
        // least one card has to be on screen, as max needs a non-empty range.
        return std::ranges::max(FindComponents<SkillIconView>(), {}, [](const auto& card) { return card->SkillId; })
            ->SkillId;
    }
    static int Held(int skillId) {
        const auto isIt = [&](const auto& skill) { return skill->Id == skillId; };
        return static_cast<int>(std::ranges::count_if(ThePlayer()->CurrentBuffManager()->SkillInfoList, isIt));
    }
    static int SkillCount() { return static_cast<int>(ThePlayer()->CurrentBuffManager()->SkillInfoList.size()); }

    /// How often the clip sounds at this moment.
    static int Sounding(std::string_view clip) {
        int count = 0;
        for (const MixerStrip* strip : Mixer::Instance().Strips) {
            count += std::ranges::count(strip->OneShots, clip, [](const auto& voice) { return voice.Clip->Name(); });
        }
        return count;
    }

    /// Stops the wheel, and gives the caption of the slot that then pulses under the highlight.
    static std::string StopWheel() {
        Tap("stopButton");
        Loop::RunFrames(3);
        EXPECT_EQ(Sounding("quor_se_sys_ok-button"), 1);
        Ref<Node> slot;
        // The highlight is recognised by size: the winning slot's icon pulses past 1.2 times its
        // scale. The search remembers the icon's parent, from which frame and caption are then
        // read.
        RunUntil([&] {
            for (const Ref<Image>& image : FindComponents<Image>()) {
                if (image->GetNode()->Name == "contentIcon" && image->GetNode()->LocalScale().x > 1.2F) {
                    slot = image->GetNode()->Parent();
                }
            }
            return static_cast<bool>(slot);
        });
        EXPECT_TRUE(slot->FindDescendant("selectFrame")->IsActiveSelf());
        return slot->FindDescendant("contentNameText")->GetComponent<Text>()->GetText();
    }

    static std::string CaptionOf(const MasterData::Roulette& prize) {
        // An item shows its amount, so a value of 300 gives x300; whatever is neither item nor
        // skill is captioned as healing.
        switch (prize.GiftType()) {
        case LocalAppConst::GiftType::Item:
            return Format("x{0}", prize.GiftValue());
        case LocalAppConst::GiftType::Skill:
            return TextManager::Get(MasterUtility::GetSkill(prize.Gift()).Name());
        default:
            return TextManager::Get("medical_name");
        }
    }

    int Departures = 0;
};

TEST_F(EncounterTest, TheAngelComesAfterTheLastWaveAndGivesASkillOrHeals) {
    StartWith(Angel);
    Battle()->GetEnemyList().at(0)->SetActive(true);
    // The condition does the work as well: at each look it defeats whoever is on the field and
    // taps skill1 if it can be tapped, until the character appears. If skill1 is not found, an
    // empty object without a tap point stands in.
    ASSERT_TRUE(RunWithin(60, [] {
        std::ranges::for_each(Enemies(), Defeat);
        if (Inspection::Find("skill1").value_or(Inspection::VisibleObject()).TapPoint) {
            Tap("skill1");
        }
        return static_cast<bool>(FindComponent<NPC>());
    }));
    WalkUp();
    Shot("angel");
    const int skillId = OfferedSkill();
    const int held = Held(skillId);
    Tap("skillIconView");
    AwaitDeparture();
    EXPECT_EQ(Held(skillId), held + 1);

    ThePlayer()->HitPoint = 1;
    const int skills = SkillCount();
    Meet();
    Tap("medicalIconView");
    AwaitDeparture();
    EXPECT_GT(ThePlayer()->HitPoint, ThePlayer()->MaxHitPoint / 4);
    EXPECT_EQ(SkillCount(), skills);
    // Two angels came, but the first was the stage's own, spawned without the callback that Meet
    // passes in.
    EXPECT_EQ(Departures, 1);
}

TEST_F(EncounterTest, TheDevilMakesTheSameOfferAfterARestartAndTakesTheShownPrice) {
    StartWith(Devil);
    const int maxHp = ThePlayer()->GetMaxHp();
    Meet();
    Shot("devil");
    const int skillId = OfferedSkill();
    PressBack();
    AwaitDeparture();
    EXPECT_EQ(Held(skillId), 0);
    EXPECT_EQ(ThePlayer()->GetMaxHp(), maxHp);

    KillBattle();
    StartArena();
    Meet();
    EXPECT_EQ(OfferedSkill(), skillId);
    // Read before the tap, since the dialog is gone by the time the real deduction is known.
    const std::string price = TextOf("payMaxHpText");
    Tap("receiveButton");
    AwaitDeparture();
    EXPECT_EQ(Held(skillId), 1);
    EXPECT_EQ(price, TextManager::Format("devil_pay_max_hp_text", ThePlayer()->DecreasedHitPoint));
}

TEST_F(EncounterTest, VisitorsWaitUntilTheAgentStandsWithThemAndForOneAnother) {
    StartWith(Hermit);
    for (const int visitor : {Angel, Devil}) {
        Battle()->LocalNpcData->CreateIfNoData(visitor, NpcAppearType::Stage);
        RunUntilDone(Battle()->SpawnManager->SpawnNPC(MasterUtility::GetNpc(visitor), NpcAppearType::Stage, {}));
    }
    const Vector3 place = FindComponent<NPC>()->GetNode()->Position();
    // While this flag is set, standing on the visitor opens nothing, and leaving before it clears
    // must not open anything later. Only being there when it clears starts the meeting.
    ThePlayer()->IsSpecialAttackProcess = true;
    PlacePlayer(place);
    EXPECT_FALSE(RunWithin(1, QuorDialogUtility::IsOpen));
    PlacePlayer(Vector3::Zero);
    Loop::RunFrames(5);
    ThePlayer()->IsSpecialAttackProcess = false;
    EXPECT_FALSE(RunWithin(1, QuorDialogUtility::IsOpen)) << "he was only flown past";

    ThePlayer()->IsSpecialAttackProcess = true;
    PlacePlayer(place);
    Loop::RunFrames(5);
    ThePlayer()->IsSpecialAttackProcess = false;
    ASSERT_TRUE(RunUntil([] { return IsShown("medicalIconView"); }));
    // The medical icon belongs to the angel and the cancel button to the devil, so the devil's
    // dialog must hold back until the angel is dealt with.
    EXPECT_FALSE(IsShown("cancelButton"));
    Loop::RunFrames(30);
    Tap("medicalIconView");
    ASSERT_TRUE(RunUntil([] { return IsShown("cancelButton"); }));
    Loop::RunFrames(30);
    Tap("cancelButton");
    AwaitDeparture();
}

TEST_F(EncounterTest, TheHermitTeachesOnlyForAWholeAdvertisement) {
    StartWith(Hermit);
    const int skills = SkillCount();
    std::vector<bool> mutes;
    AdsManager::Instance()->MuteSoundObserble().Subscribe(Battle(), [&](bool isMute) { mutes.push_back(isMute); });
    Meet();
    Shot("hermit");
    Tap("watchAdMovieButton");
    Loop::RunFrames(60);
    Shot("advertisement");
    EXPECT_FALSE(AndroidBackKeyManager::IsEnableBackKey());
    Tap("adCloseButton");
    Tap("neutralButton");
    EXPECT_EQ(SkillCount(), skills);
    EXPECT_EQ(mutes, (std::vector{true, false}));
    EXPECT_TRUE(AndroidBackKeyManager::IsEnableBackKey());

    // The first pass uses the meeting left open by the broken-off advertisement; each pass ends by
    // meeting the hermit afresh for the next.
    for (const int lessons : {1, 2}) {
        Tap("watchAdMovieButton");
        AwaitDeparture();
        EXPECT_EQ(SkillCount(), skills + lessons);
        EXPECT_EQ(Departures, lessons);
        Meet();
    }
}

TEST_F(EncounterTest, APassStandsInForTheAdvertisementIfTheServerAcceptsIt) {
    constexpr int AdSkipPass = 130010;
    constexpr int RefusalWithoutReaction = 321;
    Scenario.Account.Items = EmptyList;
    Scenario.Account.Items.push_back({.ItemId = AdSkipPass, .ItemCount = 1});
    StartWith(Hermit);
    const int skills = SkillCount();
    Meet();
    EXPECT_EQ(TextOf("adButtonText"), TextManager::Get("skip_ad_text"));
    // Fails the check once. So the first attempt ends in a refusal that teaches nothing, and the
    // second, otherwise the same, goes through. The scenario is staged again because the battle is
    // already running.
    Scenario.Failures = {{.Path = "/item/check_ad_skip_pass_limit", .ResultCode = RefusalWithoutReaction, .Times = 1}};
    StageScenario();
    Tap("watchAdMovieButton");
    Tap("positiveButton");
    EXPECT_EQ(SkillCount(), skills);

    Tap("watchAdMovieButton");
    AwaitDeparture();
    EXPECT_EQ(SkillCount(), skills + 1);
}

TEST_F(EncounterTest, AnAdvertisementThatCannotStartSaysWhy) {
    const auto failure = [](const char* titleKey, const std::function<void()>& onStart = {}) {
        bool isToldFirst = false;
        // The task is awaited only after the tap that answers the error dialog. The last callback
        // must have run by the time the dialog is up, which the flag records.
        const Task<bool> showing = AdsManager::Instance()->ShowAD(AdsPlace::NPC, onStart, [&] { isToldFirst = true; });
        ASSERT_TRUE(RunUntil([&] { return TextOf("errorTitleText") == TextManager::Get(titleKey); }));
        EXPECT_TRUE(isToldFirst);
        Tap("neutralButton");
        EXPECT_FALSE(RunUntilDone(showing));
    };
    StartArena();
    failure("adsInitialize_error_dialog_title_text");

    AdsManager::Instance()->Initialize();
    ASSERT_TRUE(RunUntil([] { return AdsManager::Instance()->IsStandby(0); }));
    EXPECT_FALSE(AdsManager::Instance()->RequestReloadAds(0));
    // The network is lost in the start callback here, and is lost already when the next call
    // begins; both must end in the same dialog. The flag is static, so it is restored at the end
    // for later tests.
    failure("timeout_dialog_title_text", [] { Reachability::IsReachable = false; });
    failure("timeout_dialog_title_text");
    Reachability::IsReachable = true;
}

TEST_F(EncounterTest, BothWheelsHaltOnTheServersPrizesWhichArePaidAtTheStagesEnd) {
    StartWith(Jester);
    const int goldBefore = MasterUtility::GetCurrency(true);
    const MasterData::Roulette first = MasterUtility::GetRoulette(Battle()->StageWave->StageRouletteIds.at(0));
    const MasterData::Roulette second = MasterUtility::GetRoulette(Battle()->StageWave->StageRouletteIds.at(1));
    Meet();
    PressBack();
    EXPECT_EQ(StopWheel(), CaptionOf(first));
    Tap("rewardAdButton");
    ASSERT_TRUE(RunUntil([] { return !IsShown("rewardAdButton"); }));
    EXPECT_EQ(StopWheel(), CaptionOf(second));
    AwaitDeparture();

    // Only gold prizes count towards the purse. If one wheel gives 300 gold and the other a skill,
    // the sum is 300 + 0. It is merely noted at first and paid when the stage ends.
    const auto goldOf = [](const MasterData::Roulette& prize) { return prize.Gift() == Gold ? prize.GiftValue() : 0; };
    EXPECT_EQ(Battle()->HitRouletteGoldValue, goldOf(first) + goldOf(second));
    GoToNextStage();
    EXPECT_EQ(MasterUtility::GetCurrency(true), goldBefore + goldOf(first) + goldOf(second));
    EXPECT_GT(GetDataStore<UserDataStore>()->RouletteAdRecoveredAt.Value(), ServerClock().Now());
}

class RouletteLookTest : public EncounterTest, public testing::WithParamInterface<NpcId> {};

TEST_P(RouletteLookTest, ThePrizeIsGrantedAndTheSecondWheelCanBePassedUp) {
    StartWith(GetParam());
    const MasterData::Roulette prize = MasterUtility::GetRoulette(Battle()->StageWave->StageRouletteIds.at(0));
    ThePlayer()->HitPoint = 1;
    Meet();
    Shot("roulette_" + std::to_string(GetParam()));
    Tap("stopButton");
    ASSERT_TRUE(RunUntil([] { return IsShown("rewardAdButton"); }));
    Loop::RunFrames(20);
    Shot("second_wheel_" + std::to_string(GetParam()));
    PressBack();
    AwaitDeparture();

    // One wheel gives one prize, so at most one of the three is above zero and the sum is its
    // amount, whichever item it is.
    const int itemsWon = Battle()->HitRouletteGoldValue + Battle()->HitCrystalValue + Battle()->HitRouletteCoinValue;
    const auto type = prize.GiftType();
    EXPECT_EQ(itemsWon, type == LocalAppConst::GiftType::Item ? prize.GiftValue() : 0);
    EXPECT_TRUE(type != LocalAppConst::GiftType::Skill || Held(prize.Gift()) == 1);
    EXPECT_EQ(ThePlayer()->HitPoint > 1, type == LocalAppConst::GiftType::RecoveryHp);
}

INSTANTIATE_TEST_SUITE_P(Both, RouletteLookTest, testing::Values(Jester, FestivalJester));

TEST_F(EncounterTest, TheMerchantSellsEachPackOnceEvenAcrossARestart) {
    Scenario.Account.Items = EmptyList;
    Scenario.Account.Items.push_back({.ItemId = Gold, .ItemCount = 5000});
    TestTables::Use<MasterData::ShopPacks>({
        {{"Id", 7106},
         {"ShopId", 71},
         {"Name", "item_name_timber_axe"},
         {"ShopItemGroupKey", 7106},
         {"PaymentItemId1", Gold},
         {"PaymentItemQuantity1", 1200}},
    });
    StartWith(Merchant);
    const int gold = MasterUtility::GetCurrency(true);
    Meet();
    Tap("buyConfrimButton");
    Loop::RunFrames(30);
    Shot("buy_equip");
    Tap("buyButton");
    ASSERT_TRUE(RunUntil([] { return !IsShown("buyButton"); }));
    EXPECT_EQ(TextOf("haveGoldText"), std::to_string(gold - 1200));
    EXPECT_EQ(TextOf("possessionCountText"), "1");
    EXPECT_TRUE(IsShown("buyConfrimIconLock"));
    Shot("merchant_sold");

    KillBattle();
    StartArena();
    Meet();
    EXPECT_TRUE(IsShown("buyConfrimIconLock"));
    // The button is still found after the sale, so IsShown would not tell; the lack of a tap point
    // shows that it cannot be pressed.
    EXPECT_FALSE(Inspection::Find("buyConfrimButton")->TapPoint);
    PressBack();
    AwaitDeparture();
    EXPECT_TRUE(LocalBattleNpcSaveData::Load()->IsLeave(Merchant, NpcAppearType::Stage));
}

TEST_F(EncounterTest, APriceBeyondThePurseKeepsTheConfirmationOpen) {
    Scenario.PurchasesStopped = true;
    TestTables::Use<MasterData::ShopPacks>({
        {{"Id", 7101},
         {"ShopId", 71},
         {"Name", "item_name_forge_scroll"},
         {"ShopItemGroupKey", 7101},
         {"PaymentItemId1", Crystal},
         {"PaymentItemQuantity1", 9000}},
    });
    StartWith(Merchant);
    Meet();
    Tap("itemIconButton");
    Loop::RunFrames(30);
    Shot("buy_item");
    Tap("buyButton");
    Tap("positiveButton");
    // The full path picks the confirmation's own close button. That it is still there to tap shows
    // the failed purchase left the dialog open.
    Tap("buy_item_dialog/popup/dialogRect/closeButton");
    ASSERT_TRUE(RunUntil([] { return !IsShown("buyButton"); }));
    EXPECT_FALSE(IsShown("buyConfrimIconLock"));
}

TEST_F(EncounterTest, TheMerchantOffersThreeDifferentPacksAndTheSameAfterARestart) {
    const auto offer = [] {
        // A set drops equal names, so a size of 3 proves three different packs.
        std::set<std::string> names;
        for (const Ref<Text>& text : FindComponents<Text>()) {
            if (text->GetNode()->Name == "itemNameText") {
                names.insert(text->GetText());
            }
        }
        return names;
    };
    StartWith(Merchant);
    Meet();
    Shot("merchant");
    const std::set<std::string> names = offer();
    EXPECT_EQ(names.size(), 3);

    KillBattle();
    StartArena();
    Meet();
    EXPECT_EQ(offer(), names);
}

} // namespace
} // namespace Quor
