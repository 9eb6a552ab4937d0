/*
 * Builds the player's party of one or two agents and answers questions about it. InitializeAll
 * runs the set-up in a fixed order: constants, agents, hit points, colliders, skills, models, and
 * then Initialize, which binds the player to the agent in play and runs again after each switch.
 * VeyraInfoList and PlayerIndex are the shared state: the list keeps party order, while the index
 * says who is in play, and the accessors derive the current and reserve agents from the two. Other
 * code waits for IsInitialized before it relies on any of this.
 */
#include "app/game_manager.h"
#include "base/numeric.h"
#include "battle/ai/familiar.h"
#include "battle/buffs/buff_manager.h"
#include "battle/flow/battle_manager.h"
#include "battle/hud/gauges/level_gauge.h"
#include "battle/hud/virtual_pad.h"
#include "battle/units/agent_motion.h"
#include "battle/units/gauges/hp_gauge.h"
#include "battle/units/gauges/hp_gauge_manager.h"
#include "battle/units/player.h"
#include "battle/units/player_unit.h"
#include "battle/units/player_unit_info.h"
#include "engine/animation/animator.h"
#include "engine/async/wait.h"
#include "engine/physics/collider.h"
#include "engine/render/world/particles.h"
#include "framework/components/animator_finish_callback.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/rates.h"
#include "persistence/stores/inventory_stores.h"
#include "protocol/schema/skills.h"
#include "rules/queries/skills.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"

#include <algorithm>

namespace Quor {
namespace {

constexpr float FootStepVolume = 0.4F;

// Returns the skills whose slot is filled and whose required grade is reached, the grade itself
// included. Skills {11, 0, 13} with grades {1, 1, 4} at grade 3 give {11}. Both lists are read by
// the same slot, so the second must be at least as long as the first.
std::vector<int> SkillsAwakeAt(const MasterData::Veyra& veyra, std::int64_t grade) {
    const auto skills = veyra.SkillList();
    const auto acquireGrades = veyra.SkillAcquireLevelList();
    std::vector<int> awake;
    for (std::size_t slot = 0; slot < skills.size(); ++slot) {
        if (skills[slot] > 0 && grade >= acquireGrades[slot]) {
            awake.push_back(skills[slot]);
        }
    }
    return awake;
}

/// The attack clip is the one that has an effect event.
float FindAttackDelay(const AnimatorController& controller) {
    for (const Shared<AnimationClip>& clip : controller.Clips) {
        if (clip->EventTime(AgentMotion::EventPlayEffect)) {
            // The first clip with the effect event decides; if it lacks an attack event, the delay
            // is 0.
            return clip->EventTime(AgentMotion::EventAttack).value_or(0);
        }
    }
    return 0;
}

} // namespace

REGISTER_COMPONENT(Player);

Player::Player() = default;
Player::~Player() = default;

Routine Player::InitializeAll(int playerIndex) {
    _rageModeEffect->SetActive(false);
    // Either component may sit on an inactive node at this point, so inactive ones are searched as
    // well.
    _virtualPad = FindComponent<VirtualPad>(Inactive::Include);
    _lvGaugePresenter = FindComponent<LevelGaugePresenter>(Inactive::Include);
    co_await NextFrame();
    co_await GameManager::IsLoaded();

    // Must come before the skills are added: it assigns the level cap outright and would wipe out
    // a raise that a skill had made.
    ReadConstants();
    CreateParty();
    // Negative indexes become 0 and large ones wrap, so index 1 with a single agent gives 1 % 1 =
    // 0. CreateParty throws on an empty party, which keeps the divisor above zero.
    PlayerIndex = std::max(playerIndex, 0) % static_cast<int>(VeyraInfoList.size());
    InitializeHitPoints();
    InitializeBodies();
    InitializeVeyranaSkill();
    co_await LoadModel();

    Initialize();
    BattleManager::Instance()->ChangeOugiSEVolume();
    _lvGaugePresenter->SetGauge(0, PlayerLevel);
    // This is where gauge and level-up meet: AddExp drives the gauge, and its event starts the
    // skill choice in OnLevelUp.
    _lvGaugePresenter->OnLevelUp().Subscribe(this, [this](int level) { OnLevelUp(level); });
    _runEffect->Stop();
    // Set before the signal, so that listeners already find the player ready. Switching, special
    // moves and the initial skill choice are all held back until then.
    IsInitialized = true;
    _onInitialized.Send();
}

void Player::ReadConstants() {
    PlayerMaxLevel = MasterUtility::GetConstInt("character_level_limit");
    // The remaining uses start at the maximum.
    RemainSpecialSkillCount = SpecialSkillMaxCount = MasterUtility::GetConstInt("sp_times");
    _hitGuard.Length = MasterUtility::GetConstRate("collision_damage_interval");
    _enemyContacts.Guard.Length = MasterUtility::GetConstRate("collision_attack_interval");
    _floorContacts.Guard.Length = MasterUtility::GetConstRate("floor_damage_interval");
    _sawContacts.Guard.Length = MasterUtility::GetConstRate("saw_damage_interval");
    _knockBackPower = MasterUtility::GetConstRate("veyra_knockback_power");
    _knockBackMinPower = MasterUtility::GetConstRate("veyra_knockback_normal_power");
    _targetMarkerSize = Vector3::One * MasterUtility::GetConstRate("target_marker_size");
}

void Player::CreateParty() {
    const Shared<Models::UserParty> party = GetDataStore<UserPartyDataStore>()->Data;
    for (const std::int64_t userVeyraId : {party->UserVeyraId1, party->UserVeyraId2}) {
        // The parent depends on how many agents exist so far, not on the party slot. If the first
        // id yields no agent, the second one becomes agent 0 under the first parent, which matches
        // what LoadModel expects.
        const Ref<Node> parent = VeyraInfoList.empty() ? _characterParent1 : _characterParent2;
        if (const auto agent = PlayerUnitInfo::Create(WrapToInt(userVeyraId), parent)) {
            VeyraInfoList.push_back(agent);
        }
    }
    if (VeyraInfoList.empty()) {
        throw std::runtime_error("it has no agent");
    }
}

void Player::InitializeHitPoints() {
    // Taken before any skill is added; InitializeVeyranaSkill recomputes the maximum later, while
    // _startHitPoint keeps this value.
    MaxHitPoint = _startHitPoint = GetMaxHp();
    _hpGauge =
        HpGaugeManager::Instance()->SetupPlayerHpGauge(GetNode(), HpGaugeManager::GaugeType::Player, MaxHitPoint);
    SetHitPoint(MaxHitPoint);
}

void Player::InitializeBodies() {
    Collider = GetComponent<CapsuleCollider>();
    // All units are given the same capsule, the one on the player's own node.
    for (const Ref<PlayerUnit>& unit : UnitList()) {
        unit->InitCapsuleColliderInfo(Collider, GetNode()->LocalScale().x, UnitType::Player, false, false);
        unit->SetBulletLaunchTransform(_bulletLaunchLocator);
    }
}

// Adds every skill first, then recalculates each unit once, and only then the maximum hit points,
// which depend on the finished buffs.
void Player::InitializeVeyranaSkill() {
    const std::vector<Ref<PlayerUnit>> party = UnitList();
    for (const Ref<PlayerUnit>& unit : party) {
        for (const int skillId : SkillsAwakeAt(unit->Veyra, unit->UserVeyra->Grade)) {
            unit->BuffManager->AddSkillInfo(skillId, party, unit->Character.Id(), 0, true);
        }
    }
    AddSkillsOfAgentsAtHome();
    for (const Ref<PlayerUnit>& unit : party) {
        unit->BuffManager->RecalcBuff();
    }
    ResetMaxHp(true);
}

// Owned agents outside the party also contribute, but only with skills whose SpecId is not 0.
// These go through the buff manager of agent 0, whoever is in play.
void Player::AddSkillsOfAgentsAtHome() {
    const std::vector<Ref<PlayerUnit>> party = UnitList();
    const Ref<PlayerUnit> leader = FirstUnit();
    for (const Shared<Models::UserVeyra>& owned : GetDataStore<UserVeyrasDataStore>()->List) {
        // Party members had their skills added by the caller; without this check they would be
        // counted twice.
        if (std::ranges::any_of(party, [&](const auto& unit) { return unit->Veyra.Id() == owned->VeyraId; })) {
            continue;
        }
        for (const int skillId : SkillsAwakeAt(MasterUtility::GetVeyra(WrapToInt(owned->VeyraId)), owned->Grade)) {
            if (MasterUtility::GetSkill(skillId).SpecId() != 0) {
                leader->BuffManager->AddSkillInfo(skillId, party, leader->Character.Id(), 0, true);
            }
        }
    }
}

Task<> Player::LoadModel() {
    // Both agents share one set of callbacks, so the end of either agent's special move arrives at
    // EndSpecialAttack.
    const PlayerUnitInfo::Callbacks callbacks{
        .OnDeadAnimationEnd = [this](const std::string& clipName) { AnimationCallBack(clipName); },
        .OnStartOugiTimeline = [this] { _startOugiTimelineSubject.Send(); },
        .OnEndOugiTimeline = [this] { _endOugiTimelineSubject.Send(); },
        .OnEndOugi = [this] { EndSpecialAttack(); },
    };
    co_await NextFrame();
    co_await VeyraInfoList.at(0)->Setup(_characterParent1, _ougiParentObject1, callbacks);
    if (VeyraInfoList.size() > 1) {
        co_await VeyraInfoList.at(1)->Setup(_characterParent2, _ougiParentObject2, callbacks);
    }
}

// Applies what differs between agents: visibility, collider mode, speed and animator. It reads the
// agent in play, so ChangeCharacter calls it after PlayerIndex has moved.
void Player::Initialize() {
    ShowOnlyCurrentVeyra();
    const MasterData::Character& character = CurrentUnit()->Character;
    Collider->IsTrigger = character.PhysicalType() == CharacterPhysicalType::Trigger;
    _speed = static_cast<float>(ThousandthRate(character.MoveSpeed()));
    // The capsule of this agent has yet to learn what the party stands on.
    CurrentUnit()->CapsuleColliderInfo.ExpelUpdateObstacleLayerMask({}, {});
    // Both flags are cleared along with the obstacle mask above, so that nothing learned under the
    // previous agent carries over.
    _isRideWater = _isRideWall = false;
    BindAnimator();
    // The new agent may already be immobilized, so the frozen state is worked out afresh.
    SetFrozen(!IsDead && IsImmobilized());
}

void Player::ShowOnlyCurrentVeyra() {
    const Ref<PlayerUnitInfo> current = CurrentVeyra();
    for (const auto& agent : VeyraInfoList) {
        agent->Character->SetActive(agent == current);
        agent->Familiar->SetActive(agent == current);
    }
    BattleManager::Instance()->SetFamiliar(current->Familiar->GetFamiliarCount());
    if (const Ref<PlayerUnitInfo> reserve = ReserveVeyra()) {
        // The familiars that appear take over the places of those just hidden, so they do not jump
        // on a switch.
        current->Familiar->SetPositions(reserve->Familiar->GetPositions());
    }
}

void Player::BindAnimator() {
    _playerAnimator = CurrentVeyra()->Animator;
    _delayAttack = FindAttackDelay(*_playerAnimator->Controller());
    // Drops the subscription to the previous agent's animator before the new one is made.
    _footSteps.Dispose();
    _footSteps = _playerAnimator->OnEvent().Subscribe(this, [this](const std::string& event) {
        if (event == AgentMotion::EventFootStep && !_isStopping) {
            SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeBatPlayerMove, FootStepVolume);
        }
    });
}

Ref<PlayerUnitInfo> Player::CurrentVeyra() const {
    return VeyraInfoList.empty() ? nullptr : VeyraInfoList.at(PlayerIndex);
}

// With two agents the indexes are 0 and 1, so 1 - PlayerIndex names the other one. A party of one
// has no reserve and gives null, which callers must check.
Ref<PlayerUnitInfo> Player::ReserveVeyra() const {
    return VeyraInfoList.size() < 2 ? nullptr : VeyraInfoList.at(1 - PlayerIndex);
}

Ref<PlayerUnit> Player::CurrentUnit() const {
    const Ref<PlayerUnitInfo> agent = CurrentVeyra();
    return agent ? agent->Unit : nullptr;
}

Ref<PlayerUnit> Player::ReserveUnit() const {
    const Ref<PlayerUnitInfo> agent = ReserveVeyra();
    return agent ? agent->Unit : nullptr;
}

Ref<BuffManager> Player::CurrentBuffManager() const {
    const Ref<PlayerUnit> unit = CurrentUnit();
    return unit ? unit->BuffManager : Ref<BuffManager>();
}

// Agent 0 in party order, regardless of who is in play; at() throws if the party has not been
// created yet.
Ref<PlayerUnit> Player::FirstUnit() const {
    return VeyraInfoList.at(0)->Unit;
}

Ref<PlayerUnit> Player::SecondUnit() const {
    return VeyraInfoList.size() < 2 ? nullptr : VeyraInfoList.at(1)->Unit;
}

// Keeps party order, so a switch does not change the result.
std::vector<Ref<PlayerUnit>> Player::UnitList() const {
    std::vector<Ref<PlayerUnit>> units;
    for (const auto& agent : VeyraInfoList) {
        units.push_back(agent->Unit);
    }
    return units;
}

int Player::GetCurrentVeyraWeaponCategory() const {
    return CurrentVeyra()->Weapon.WeaponCategory();
}

int Player::GetReserveVeyraWeaponCategory() const {
    const Ref<PlayerUnitInfo> agent = ReserveVeyra();
    // 0 stands for having no reserve agent.
    return agent ? agent->Weapon.WeaponCategory() : 0;
}

std::vector<int> Player::GetVeyrasWeaponCategoryList() const {
    std::vector<int> categories;
    for (const auto& agent : VeyraInfoList) {
        categories.push_back(agent->Weapon.WeaponCategory());
    }
    return categories;
}

bool Player::IsEquippedFamiliar() const {
    return std::ranges::any_of(VeyraInfoList,
                               [](const auto& agent) { return agent->Familiar && agent->Familiar->EquippedFamiliar; });
}

void Player::ResetWhenChangeStage() {
    // Contacts belong to the stage being left, so they are forgotten here.
    _enemyContacts.Touching.clear();
    OnSpecialObstacleListClear();
    ResetFamiliarPotition();
    // Only the agent in play has its strike and meteor cooldowns reset, while the loop below
    // covers the whole party.
    CurrentBuffManager()->ResetCoolTimeStrikeCond();
    CurrentBuffManager()->ResetCoolTimeAutoMeteorCond();
    for (const auto& agent : VeyraInfoList) {
        agent->FamiliarCancelAttack();
        agent->Unit->BuffManager->MakePool(agent->VeyraId);
        // Undoes the way through the wormhole.
        agent->Unit->GetNode()->SetLocalPosition(Vector3::Zero);
        agent->Unit->GetNode()->SetLocalScale(Vector3::One);
    }
}

void Player::TransitionHome() {
    GameManager::ChangeScene(SceneName::Home);
}

void Player::ResetFamiliarPotition() {
    for (const auto& agent : VeyraInfoList) {
        if (agent->Familiar) {
            agent->Familiar->SetStartPosition();
        }
    }
}

void Player::ResetAnimationCallBack() {
    for (const auto& agent : VeyraInfoList) {
        if (agent->AnimationFinishCallback) {
            agent->AnimationFinishCallback->ResetAnimationCallBack();
        }
    }
}

} // namespace Quor
