#pragma once

#include "base/shared_list.h"
#include "battle/units/unit_base.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/growths.h"
#include "protocol/schema/veyras.h"

namespace Quor {

class PlayerUnitAttackLaser;
class PlayerUnitAttackMelee;
class PlayerUnitAttackShoot;
struct MeleeInfo;

/// An agent in battle, with what it wears. `Player` drives it and holds its hit points.
class PlayerUnit final : public UnitBase {
public:
    PlayerUnit();
    ~PlayerUnit() override;

    void Initialize(int characterId) override;

    int GetMaxHp() const override;
    void GetMaxHp(int& nonBuffedHp, int& buffedHp) const;
    int GetAtk(WeaponTakeType takeType) const override;
    /// Takes both attack values from the unit's level.
    void RefreshAtk();

    void SetBulletLaunchTransform(Ref<Node> launchPoint);
    bool CanMeleeAttack(Ref<Node> target);
    /// Whether it holds one of its signature weapons.
    bool IsSpecialEquipment() const;

    MasterData::Veyra Veyra;
    Shared<Server::Models::UserVeyra> UserVeyra;
    MasterData::Growth UnitGrowth;
    /// The starting weapon when none is worn.
    MasterData::Equipment EquipmentWeapon;
    Shared<Quor::MeleeInfo> MeleeInfo;

    SharedList<Shared<Server::Models::UserEquipment>> UserEquipments;
    Shared<Server::Models::UserEquipment> UserEquipmentWeapon;
    /// All but weapons and familiars.
    SharedList<Shared<Server::Models::UserEquipment>> UserEquipmentArmors;

    Owned<PlayerUnitAttackShoot> AttackShoot;
    Owned<PlayerUnitAttackLaser> AttackLaser;
    Owned<PlayerUnitAttackMelee> AttackMelee;

private:
    void InitStatus(Status& status) override;
    void SetAttackHandler() override {}

    void InitEquipment();
    void InitMeleeInfo();
};

} // namespace Quor
