#pragma once

#include "engine/async/routine.h"
#include "engine/reactive/stream.h"
#include "framework/core/singleton.h"

namespace Quor {

class Player;

/// Starts the scene's player, and is how the rest of the battle reaches it.
class PlayerManager final : public SingletonComponent<PlayerManager> {
public:
    /// `playerIndex` is the agent that starts on the field.
    void Initialize(int playerIndex);
    /// Sends true once the party stands, or false if it cannot be set up.
    Stream<bool> OnInitialized() const { return _onInitialized; }

    /// Empty before `Initialize`.
    Ref<Player> GetPlayer() const { return _player; }
    std::vector<Ref<Node>> GetAllPlayerObject() const;

    bool IsInAddExp() const;
    bool IsSpecialAttackProcess() const;
    Routine WaitSpecialAttackProces();
    /// Also true while there is no player.
    bool IsAllDead() const;
    void ResetMaxHp();

    bool IsInitialized = false;

private:
    Routine SetUpPlayer(int playerIndex);

    Ref<Player> _player;
    Subject<bool> _onInitialized;
};

} // namespace Quor
