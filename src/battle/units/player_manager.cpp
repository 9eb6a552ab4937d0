/*
 * Finds the player by its tag, starts its set-up as a routine and sends the outcome to
 * subscribers, then passes the battle's questions on to it. Each of those copes with a player that
 * is not there yet, so they may be asked before `Initialize`.
 */
#include "battle/units/player_manager.h"

#include "base/log.h"
#include "battle/flow/battle_types.h"
#include "battle/units/player.h"
#include "engine/async/wait.h"

namespace Quor {

REGISTER_COMPONENT(PlayerManager);

void PlayerManager::Initialize(int playerIndex) {
    _player = FindNodeWithTag(BattleTags::Player)->GetComponent<Player>();
    // Set before the routine finishes, so it tells only that set-up was started; the stream tells
    // how it ended.
    IsInitialized = true;
    StartRoutine(SetUpPlayer(playerIndex));
}

Routine PlayerManager::SetUpPlayer(int playerIndex) {
    try {
        co_await _player->InitializeAll(playerIndex);
    } catch (const std::exception& error) {
        Log::Error(std::string("the party cannot be set up: ") + error.what());
    }
    _onInitialized.Send(_player->IsInitialized);
}

std::vector<Ref<Node>> PlayerManager::GetAllPlayerObject() const {
    return _player ? std::vector{_player->GetNode()} : std::vector<Ref<Node>>();
}

bool PlayerManager::IsInAddExp() const {
    return _player && _player->IsInAddExp;
}

bool PlayerManager::IsSpecialAttackProcess() const {
    return _player && _player->IsSpecialAttackProcess;
}

Routine PlayerManager::WaitSpecialAttackProces() {
    co_await WaitWhile([this] { return IsSpecialAttackProcess(); });
}

bool PlayerManager::IsAllDead() const {
    return !_player || _player->IsDead;
}

void PlayerManager::ResetMaxHp() {
    if (_player) {
        _player->ResetMaxHp(true);
    }
}

} // namespace Quor
