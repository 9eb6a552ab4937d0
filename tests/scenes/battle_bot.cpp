#include "app/tutorial_manager.h"
#include "base/text.h"
#include "battle/ai/enemy_unit.h"
#include "battle/ai/familiar_unit.h"
#include "battle/buffs/buff_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/hud/encounters/npc.h"
#include "battle/map/gimmicks/change_map.h"
#include "battle/map/spawn_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_unit.h"
#include "engine/input/input.h"
#include "engine/loop/loop.h"
#include "engine/navigation/nav_surface.h"
#include "engine/render/screen.h"
#include "engine/scene/lookup.h"
#include "engine/scene/node.h"
#include "persistence/records/local_battle_save_data.h"
#include "programs/driver/driver.h"
#include "tests/scenes/battle_threats.h"

#include <cmath>
#include <numbers>
#include <ranges>

namespace Quor {
namespace {

/// In a dodge the agent runs one stride.
constexpr double DodgeSeconds = 0.2;
constexpr float Stride = 1;
constexpr int DodgeDirections = 12;
/// A dodge has to lessen the danger by this much to be worth the shots that it costs.
constexpr float LeastRelief = 0.1F;
constexpr float ShotRadius = 0.25F;
constexpr float ShotHeight = 0.6F;
/// A corner of a path that is closer than this counts as passed.
constexpr float CornerReach = 0.2F;
constexpr float StickReach = 100;
/// Just past the line at which the first of several waves appears.
constexpr Vector3 BeyondTheCentre{0, 0, 0.5F};

/// Plays a battle with one finger on the stick. It reads the field, and changes nothing but by touch.
class BattleBot {
public:
    ~BattleBot() { Steer({}); }

    /// False between battles, and while a dialog has the player's attention.
    static bool IsNeeded() {
        const Ref<BattleManager> battle = BattleManager::Instance();
        return battle && battle->CanPause && Time::Scale() > 0 && !battle->IsNPCEvent && !battle->IsWormholeEvent &&
               !battle->PlayerInstance->IsDead;
    }

    void PlayOneDecision(double seconds) {
        const std::optional<Vector3> dodge = FindDodge();
        const std::optional<Vector3> goal = ChooseGoal();
        for (double elapsed = 0; elapsed < seconds && IsNeeded(); elapsed += Time::UnscaledDelta()) {
            if (dodge) {
                Steer(elapsed < DodgeSeconds ? *dodge : Vector3());
            } else {
                Steer(goal ? WayTo(*goal) : Vector3());
            }
            Loop::RunFrames();
        }
    }

private:
    static Ref<Player> ThePlayer() { return BattleManager::Instance()->PlayerInstance; }
    static Vector3 Here() { return ThePlayer()->GetNode()->Position(); }

    static std::optional<Vector3> FindDodge() {
        const BattleThreats threats;
        const CapsuleColliderInfo& body = ThePlayer()->CurrentUnit()->CapsuleColliderInfo;
        float leastDanger = threats.At(Here()) - LeastRelief;
        std::optional<Vector3> best;
        for (int turn = 0; turn < DodgeDirections && leastDanger > 0; ++turn) {
            const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(turn) / DodgeDirections;
            const Vector3 direction{std::cos(angle), 0, std::sin(angle)};
            const Vector3 end = BattleManager::GetObstacleCheckedPosition(Here(), Here() + direction * Stride, body);
            if (const float danger = threats.At(end); danger < leastDanger) {
                leastDanger = danger;
                best = direction;
            }
        }
        return best;
    }

    /// Nothing means to stand, which is to shoot.
    static std::optional<Vector3> ChooseGoal() {
        const Ref<BattleManager> battle = BattleManager::Instance();
        if (const Ref<NPC> visitor = FindComponent<NPC>()) {
            return visitor->GetNode()->Position();
        }
        if (const Ref<ChangeMap> wormhole = FindComponent<ChangeMap>()) {
            return wormhole->GetNode()->Position();
        }
        if (battle->IsReady || (battle->IsEnemyRemaining() && !battle->IsShowEnemy() && battle->IsFirstWave())) {
            return BeyondTheCentre;
        }
        return FindHiddenEnemy();
    }

    /// Where the nearest enemy is, if the agent's shots would hit nobody from here.
    static std::optional<Vector3> FindHiddenEnemy() {
        const Ref<Node> target = ThePlayer()->SearchNearestEnemyPos();
        if (target && HasClearShot(target->Position())) {
            return std::nullopt;
        }
        const Ref<Node> nearest = BattleManager::GetNearestTarget(UnitType::Enemy, Here());
        return nearest ? std::optional(nearest->Position()) : std::nullopt;
    }

    static bool HasClearShot(Vector3 target) {
        const Vector3 way = (target - Here()).WithY(0);
        const Shape shot = Shape::Sphere(Here().WithY(ShotHeight), ShotRadius);
        return !Physics::Cast(shot, way, way.Length(), Layers::Mask({BattleLayers::Obstacle}));
    }

    static Vector3 WayTo(Vector3 goal) {
        NavPath path;
        Navigation::FindPath(Here(), goal, AllNavAreas & ~Navigation::AreaMask("NotFly"), path);
        for (const Vector3 corner : path.Corners | std::views::drop(1)) {
            if (Distance(corner, Here()) > CornerReach) {
                return corner - Here();
            }
        }
        return goal - Here();
    }

    /// No direction lifts the finger.
    void Steer(Vector3 direction) {
        const Vector2 center = Scale(ToVector2(Screen::Size()), {0.5F, 0.7F});
        const bool isSteering = direction != Vector3();
        if (isSteering && _isTouching) {
            Input::InjectPointerMove(center + Vector2{direction.x, -direction.z}.Normalized() * StickReach);
        } else if (isSteering) {
            Input::InjectPointerDown(center);
        } else if (_isTouching) {
            Input::InjectPointerUp(center);
        }
        _isTouching = isSteering;
    }

    bool _isTouching = false;
};

std::vector<int> SkillIds(const Player& player) {
    std::vector<int> ids;
    for (const auto& skill : player.CurrentBuffManager()->SkillInfoList) {
        ids.push_back(skill->Id);
    }
    return ids;
}

int EnemyHealth() {
    int sum = 0;
    for (const Ref<EnemyUnit>& enemy : FindComponents<EnemyUnit>()) {
        sum += enemy->UnitStatus.Hp;
    }
    return sum;
}

void Describe(const BattleManager& battle, Driver::Reply& reply) {
    reply.Add("stage", battle.CurrentStage)
        .Add("floor", LocalBattleSaveData::LoadResumeData()->UseFloorId)
        .Add("wave", battle.CurrentWave)
        .Add("boss", battle.IsBossStage())
        .Add("cleared", battle.IsClearStage)
        .Add("enemies", FindNodesWithTag(BattleTags::Enemy).size())
        .Add("enemy_health", EnemyHealth())
        .Add("level", battle.PlayerInstance->PlayerLevel)
        .Add("attack", battle.PlayerInstance->CurrentUnit()->UnitStatus.Atk)
        .Add("familiars", FindComponents<FamiliarUnit>().size())
        .Add("skills", SkillIds(*battle.PlayerInstance))
        .Add("health", battle.PlayerInstance->HitPoint)
        .Add("max_health", battle.PlayerInstance->MaxHitPoint)
        .Add("special_moves", battle.PlayerInstance->RemainSpecialSkillCount)
        .Add("hits", battle.HitCount)
        .Add("clear_time", static_cast<double>(battle.GetClearTimeMilliSecond()) / 1000);
}

/// "fight SECS REACTION" plays that long, or until a dialog or the end of the stage, and tells how the battle stands.
/// REACTION seconds pass between two looks at the field.
const Driver::Command Fight("fight", [](const std::string& arguments, Driver::Reply& reply) {
    const auto words = Split(arguments, ' ');
    BattleBot bot;
    const double end = Time::Realtime() + ParseDouble(words.at(0));
    while (BattleBot::IsNeeded() && Time::Realtime() < end) {
        bot.PlayOneDecision(std::max(ParseDouble(words.at(1)), DodgeSeconds));
    }
    reply.Add("playing", BattleBot::IsNeeded());
    if (const Ref<BattleManager> battle = BattleManager::Instance(); battle && battle->CanPause) {
        Describe(*battle, reply);
    }
});

/// "fall" ends the agent's life, for journeys that have no time to lose a fight. A special move protects it.
const Driver::Command Fall("fall", [](const std::string&, Driver::Reply&) {
    if (BattleBot::IsNeeded() && !BattleManager::Instance()->PlayerInstance->IsSpecialAttackProcess) {
        BattleManager::Instance()->PlayerInstance->DieNow();
    }
});

/// Takes away whoever is in the field, as if defeated. False if nobody was, or if others are still to come.
bool ClearField(const BattleManager& battle) {
    std::vector<Ref<EnemyUnit>> enemies = FindComponents<EnemyUnit>();
    std::erase_if(enemies, [](const Ref<EnemyUnit>& enemy) { return enemy->IsDead(); });
    for (const Ref<EnemyUnit>& enemy : enemies) {
        enemy->SetActive(false);
        battle.SpawnManager->EnemyReduce(enemy);
    }
    return !enemies.empty() && !battle.IsEnemyRemaining();
}

/// "leave" ends the stage as if it had been cleared and its wormhole entered, but not before its enemies have come or,
/// without any, the wormhole. The last one ends the battle with a win.
const Driver::Command Leave("leave", [](const std::string&, Driver::Reply& reply) {
    const Ref<BattleManager> battle = BattleManager::Instance();
    const bool canLeave = BattleBot::IsNeeded() && !battle->IsReady && !TutorialManager::Instance()->IsPlayTutorial() &&
                          ((battle->IsShowEnemy() && ClearField(*battle)) || FindComponent<ChangeMap>());
    if (canLeave) {
        battle->EndStage();
    }
    reply.Add("left", canLeave);
});

} // namespace
} // namespace Quor
