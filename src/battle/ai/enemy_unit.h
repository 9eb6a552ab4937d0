#pragma once

#include "battle/ai/ai_unit_base.h"
#include "engine/physics/contacts.h"

namespace Quor {

struct DropHeartInfo;

/// An enemy: its place in the stage's waves, what it drops, and the harm that touching the player's side does it.
class EnemyUnit final : public AIUnitBase, public ContactListener {
public:
    /// One kind of loot.
    struct Drop {
        int ItemId = 0;
        int Amount = 0;
    };

    /// Clears the ids, drops and links, so the spawner sets them afterwards.
    void Initialize(int characterId) override;
    /// Shows or hides it together with its gauge.
    void SetActive(bool isActive);

    /// With a root its defeat does not count, and it drops only hearts.
    void SetRespawnInfo(int rootCharacterId);
    bool HasRespawnRoot() const { return IsRespawn(); }
    void SetDropHeartInfo(const DropHeartInfo& dropHeartInfo);

    /// The seconds that its appearance takes.
    float SpawnTime() const { return Character.SpawnTime(); }

    std::vector<Drop> DropItemList;
    int WaveId = 0;
    int SpawnId = 0;
    int ChildId = 0;
    int GenerationId = 0;

    /// It has touched a wall or an obstacle.
    Subject<> OnCollisionObstacle;

private:
    void InitStatus(Status& status) override;
    void Update() override;
    void OnDispose() override;
    void Dead() override;

    void OnCollisionEnter(Ref<Quor::Collider> other) override { CheckCollisionEnter(other->GetNode()); }
    void OnTriggerEnter(Ref<Quor::Collider> other) override { CheckCollisionEnter(other->GetNode()); }
    void CheckCollisionEnter(Ref<Node> other);

    void UpdateCollisionDamage();
    bool IsTouching(Ref<Node> contact) const;
    int TouchPlayer(Ref<Node> contact);
    int TouchFamiliar(Ref<Node> contact);
    void TakeCollisionDamage(int damage);
    void DropLoot() const;

    Shared<DropHeartInfo> _dropHeartInfo;
    /// What touches it and can hurt it.
    std::vector<Ref<Node>> _collisionDamageList;
    /// After a contact has hurt it, none does for a while.
    bool _isCollisionAttackInterval = false;
    float _collisionAttackInterval = 0;
    float _collisionAttackTimer = 0;
};

} // namespace Quor
