#pragma once

#include "app/fade/fade_manager.h"
#include "battle/ai/enemy_unit.h"
#include "battle/bullets/damage/unit_damage_parameter.h"
#include "battle/flow/battle_manager.h"
#include "battle/map/spawn_manager.h"
#include "battle/units/player.h"
#include "engine/reactive/streams.h"
#include "engine/render/frame.h"
#include "engine/render/screen.h"
#include "engine/scene/scenes.h"
#include "engine/ui/controls/button.h"
#include "framework/assets/remote_asset_utility.h"
#include "framework/core/scene_base.h"
#include "framework/kestrel_framework.h"
#include "masterdata/queries/stages.h"
#include "masterdata/queries/tables.h"
#include "network/api.h"
#include "network/endpoints/account.h"
#include "network/endpoints/app.h"
#include "network/endpoints/home.h"
#include "network/endpoints/user.h"
#include "network/store_writers.h"
#include "persistence/quor_save_utility.h"
#include "persistence/save_keys.h"
#include "persistence/stores/inventory_stores.h"
#include "persistence/stores/local_user_data_store.h"
#include "protocol/schema/characters.h"
#include "protocol/schema/floor_groups.h"
#include "protocol/schema/waves.h"
#include "protocol/wire/formatter.h"
#include "server/local_server.h"
#include "server/test_scenario.h"
#include "tests/support/game_test.h"

#include <algorithm>
#include <cstdlib>
#include <map>

namespace Quor {

/// Runs the real battle scene against a server in this process. Nothing is drawn but what `Shot` asks for.
class BattleTest : public GameTest {
protected:
    static constexpr int FirstChapter = 101;

    ~BattleTest() override {
        Input::Reset();
        Kestrel::Network::Api::ClearSession();
    }

    // Set these before the battle starts.

    /// The agents' ids. The account is given them. Empty means the starting party.
    std::vector<int> Party;
    /// The pieces that the account is given, and that the leader wears in place of its own of their type.
    std::vector<int> Gear;
    /// The grade of every agent that the account owns.
    int Grade = 1;
    /// Otherwise a story scene is closed as soon as it opens.
    bool ShowsStory = false;
    LocalServer::TestScenario Scenario;

    /// Makes every stage use this floor.
    static void UseFloor(int floorId) {
        std::vector<TestTables::RowCells> rows;
        int gimmickId = 0;
        for (const auto& row : MasterUtility::GetTable<MasterData::FloorGroups>()) {
            gimmickId = row.FloorId() == floorId ? row.ObjectGimmickId() : gimmickId;
            rows.push_back({{"GroupId", row.GroupId()}, {"FloorId", floorId}});
        }
        rows.at(0)["ObjectGimmickId"] = gimmickId;
        TestTables::Use<MasterData::FloorGroups>(rows);
    }

    /// Makes every wave consist of these characters, eight at most.
    static void UseEnemies(const std::vector<int>& characterIds) {
        static constexpr std::array Slots{"CharacterId1", "CharacterId2", "CharacterId3", "CharacterId4",
                                          "CharacterId5", "CharacterId6", "CharacterId7", "CharacterId8"};
        std::vector<TestTables::RowCells> rows;
        for (const auto& wave : MasterUtility::GetTable<MasterData::Waves>()) {
            TestTables::RowCells& row = rows.emplace_back(TestTables::RowCells{{"Id", wave.Id()}});
            for (std::size_t slot = 0; slot < characterIds.size(); ++slot) {
                row[Slots.at(slot)] = characterIds[slot];
            }
        }
        TestTables::Use<MasterData::Waves>(rows);
    }

    // Starting

    /// Runs until the first stage waits for the player's first input. A saved battle is resumed.
    void StartBattle(int chapterId = FirstChapter) {
        EnterBattleScene(chapterId);
        Require(RunUntil([] { return Battle() && Battle()->CanPause; }), "the first stage was not set up");
    }

    /// A running stage with no enemy in sight, which is never cleared. Fill it with `SpawnEnemy`.
    void StartArena(int chapterId = FirstChapter) {
        UseEnemies({FirstEnemyId()});
        StartBattle(chapterId);
        Wake();
        Require(RunUntil([] { return !Enemies().empty(); }), "the wave did not appear");
        Enemies().at(0)->SetActive(false);
    }

    /// What the title screen does for a new player, who has chosen the graphics already.
    void SignUp(int chapterId = FirstChapter) {
        StartServer(chapterId);
        const auto session = RunUntilDone(Server::App::AppMakeSessionPost({})).Data;
        Kestrel::Network::Api::SessionId = session->SessionId;
        Kestrel::Network::Api::TemporaryCommonKey = session->TemporaryCommonKey;
        const auto account =
            RunUntilDone(Server::Account::AccountSignUpPost({.PlatformId = LocalAppConst::AndroidPlatformId})).Data;
        RunUntilDone(GetDataStore<LocalUserDataStore>()->Save({
            .UserId = static_cast<int>(account->User->Id),
            .Uuid = account->Uuid,
            .GraphicQuality = LocalUserData::GraphicQualityType::High,
            .MaxFps = LocalUserData::MaxFpsType::Fps60,
            .CameraPosition = LocalUserData::CameraPositionType::TypeA,
        }));
        RunUntilDone(
            Server::Account::AccountLoginPost({.Uuid = account->Uuid, .UserId = static_cast<int>(account->User->Id)}));
        FillStores();
    }

    void EnterBattleScene(int chapterId = FirstChapter) {
        if (!_server) {
            SignUp(chapterId);
            if (!ShowsStory) {
                CloseStoryScenes();
            }
        }
        QuorSaveUtility::Save(SaveKeys::BattleChapterId, chapterId);
        Kestrel::SceneBase::CurrentSceneName = "Battle";
        Scenes::LoadNow("Battle");
    }

    /// Runs until the home tab shows, for a player who has just opened that chapter.
    void EnterHome(int chapterId = FirstChapter) {
        SignUp(chapterId);
        Kestrel::SceneBase::CurrentSceneName = "Home";
        Scenes::LoadNow("Home");
        Require(RunUntil([] { return Inspection::Find("homeChapterTitleText").has_value(); }), "home was not set up");
    }

    static void CloseStoryScenes() {
        Streams::EveryFrame().Subscribe(GameManager::Instance(), [] {
            if (const Ref<Node> story = Scenes::Find("AdvDialog")) {
                story->FindDescendant("closeButton")->GetComponent<Button>()->Click();
            }
        });
    }

    /// Ends the battle scene as a killed game would, so that the next `StartBattle` resumes.
    static void KillBattle() {
        RunUntilDone(Scenes::Unload(Scenes::Find("Battle")));
        GameManager::ResetTimeScale();
    }

    /// Hands a changed `Scenario` to the server.
    void StageScenario() const { Files::Write(ScenarioFile(), Json::Serialize(Scenario)); }

    // Looking

    static Ref<BattleManager> Battle() { return BattleManager::Instance(); }
    static Ref<Player> ThePlayer() { return Battle()->PlayerInstance; }
    static Vector3 PlayerPosition() { return ThePlayer()->GetNode()->Position(); }

    /// Those that are alive and on the field.
    static std::vector<Ref<EnemyUnit>> Enemies() {
        std::vector<Ref<EnemyUnit>> enemies = Battle()->GetEnemyList();
        std::erase_if(enemies,
                      [](Ref<EnemyUnit> enemy) { return !enemy || enemy->IsDead() || !enemy->IsActiveAndEnabled(); });
        return enemies;
    }

    /// Writes `<name>.png` into the folder that QUOR_SHOTS names, if it names one.
    static void Shot(const std::string& name) {
        if (const char* folder = std::getenv("QUOR_SHOTS")) {
            Files::Write(std::string(folder) + "/" + name + ".png", CaptureFrame().EncodePng());
        }
    }

    /// False when the condition did not come to hold in that time.
    static bool RunWithin(double seconds, const std::function<bool()>& condition) {
        const double deadline = Time::UnscaledNow() + seconds;
        while (!condition() && Time::UnscaledNow() < deadline) {
            Loop::RunFrames(1);
        }
        return condition();
    }

    // Acting

    /// Brings an enemy in at once, as a summoned one.
    static Ref<EnemyUnit> SpawnEnemy(int characterId, Vector3 position) {
        const Ref<EnemyUnit> enemy = RunUntilDone(Battle()->SpawnManager->SpawnChild(characterId, position));
        Battle()->SpawnManager->ShowInField(enemy);
        return enemy;
    }

    static void Defeat(Ref<EnemyUnit> enemy) {
        constexpr int CertainDeath = 10'000'000;
        UnitDamageParameter blow(CertainDeath);
        enemy->Damage(blow);
    }

    static void GrantSkill(int skillId) { ThePlayer()->AddSkillInfoToVeyras(skillId); }
    static void PlacePlayer(Vector3 position) { ThePlayer()->GetNode()->SetPosition(position); }
    /// Call it now and then to keep the player alive.
    static void Heal() { ThePlayer()->HitPoint = ThePlayer()->MaxHitPoint; }

    /// Holds the stick that way, with y up the screen, until `LetGo`.
    void Steer(Vector2 direction) {
        constexpr float Reach = 100;
        if (!std::exchange(_isSteering, true)) {
            Input::InjectPointerDown(StickCenter());
            Loop::RunFrames(1);
        }
        Input::InjectPointerMove(StickCenter() + Vector2{direction.x, -direction.y}.Normalized() * Reach);
        Loop::RunFrames(1);
    }

    void LetGo() {
        if (std::exchange(_isSteering, false)) {
            Input::InjectPointerUp(StickCenter());
            Loop::RunFrames(2);
        }
    }

    /// The first input of a stage, which sets it going.
    void Wake() {
        Require(RunUntil([] { return !FadeManager::Instance()->IsFade(); }), "the screen stayed covered");
        Steer(Vector2::Up);
        Loop::RunFrames(1);
        LetGo();
    }

private:
    static void Require(bool condition, const char* failure) {
        if (!condition) {
            throw std::runtime_error(failure);
        }
    }

    static Vector2 StickCenter() { return Scale(ToVector2(Screen::Size()), {0.5F, 0.75F}); }
    static std::string ScenarioFile() { return DataFolder() + "/scenario.json"; }

    static int FirstEnemyId() {
        constexpr int LowestEnemyId = 1001;
        const auto isEnemy = [](const MasterData::Character& character) { return character.Id() >= LowestEnemyId; };
        return MasterUtility::GetTable<MasterData::Characters>().First(isEnemy).Id();
    }

    /// The chapters are listed in the order of play, since only an open one can be cleared.
    void ClearWayTo(int chapterId) {
        for (const int requiredId :
             MasterUtility::GetDelimitedIntList(MasterUtility::GetChapter(chapterId).UnlockChapterId())) {
            if (requiredId != 0) {
                ClearWayTo(requiredId);
                Scenario.Account.ClearedChapters.push_back(requiredId);
            }
        }
    }

    void Give(int itemId) {
        Scenario.Account.Items = Scenario.Account.Items ? Scenario.Account.Items : EmptyList;
        Scenario.Account.Items.push_back({.ItemId = itemId, .ItemCount = 1});
    }

    void StartServer(int chapterId) {
        constexpr int FirstAgentItemId = 600000;
        for (const int veyraId : Party) {
            Give(FirstAgentItemId + veyraId);
        }
        for (const int equipmentId : Gear) {
            Give(equipmentId);
        }
        Scenario.Account.ClearedChapters = EmptyList;
        ClearWayTo(chapterId);
        StageScenario();
        _server.emplace(LocalServer::Options{.DataFolder = DataFolder() + "/server",
                                             .Seed = 1,
                                             .ScenarioFile = ScenarioFile(),
                                             .SettlesAccounts = true});
        Kestrel::KestrelFramework::Init();
        Kestrel::KestrelFramework::SetServerProfile(_server->ClientProfile());
        Kestrel::RemoteAssetUtility::RuntimeUrl = _server->Address();
    }

    void FillStores() const {
        const auto data = RunUntilDone(Server::User::UserGetStartupDataPost()).Data;
        StoreWriters::UpdateUser(data->User);
        StoreWriters::UpdateUserVeyras(data->UserVeyras);
        StoreWriters::UpdateUserEquipments(data->UserEquipments);
        StoreWriters::UpdateUserAbilities(data->UserAbilities);
        StoreWriters::UpdateUserItems(data->UserItems);
        StoreWriters::UpdateUserChapters(RunUntilDone(Server::Home::HomeGetHomeInfoPost()).Data->UserChapters);
        if (!Party.empty()) {
            const auto agents = GetDataStore<UserVeyrasDataStore>();
            data->UserParty->UserVeyraId1 = agents->GetUserVeyraByVeyraId(Party.at(0))->Id;
            data->UserParty->UserVeyraId2 = Party.size() > 1 ? agents->GetUserVeyraByVeyraId(Party.at(1))->Id : 0;
        }
        StoreWriters::UpdateUserPaty(data->UserParty);
        for (const auto& agent : GetDataStore<UserVeyrasDataStore>()->List) {
            agent->Grade = Grade;
        }
        PutOnGear(data->UserParty->UserVeyraId1);
    }

    void PutOnGear(std::int64_t userVeyraId) const {
        const auto pieces = GetDataStore<UserEquipmentsDataStore>()->List;
        std::map<std::int64_t, int> filledSlots;
        for (const int equipmentId : Gear) {
            const auto isSpare = [&](const auto& piece) {
                return piece->EquipmentId == equipmentId && piece->EquipUserVeyraId == 0;
            };
            const auto chosen = *std::ranges::find_if(pieces, isSpare);
            chosen->SlotNumber = ++filledSlots[chosen->EquipmentType];
            for (const auto& piece : pieces) {
                if (piece->EquipUserVeyraId == userVeyraId && piece->EquipmentType == chosen->EquipmentType &&
                    piece->SlotNumber == chosen->SlotNumber) {
                    piece->EquipUserVeyraId = 0;
                }
            }
            chosen->EquipUserVeyraId = userVeyraId;
        }
    }

    std::optional<LocalServer::Host> _server;
    bool _isSteering = false;
};

} // namespace Quor
