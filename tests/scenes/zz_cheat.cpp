/*
 * Registers driver commands that act on a running battle: slay damages enemies, heal fills up the
 * player's hit points and skill adds a skill by its number. Without a battle, slay and heal do
 * nothing.
 */
#include "base/text.h"
#include "battle/ai/enemy_unit.h"
#include "battle/bullets/damage/unit_damage_parameter.h"
#include "battle/flow/battle_manager.h"
#include "battle/units/player.h"
#include "programs/driver/driver.h"
namespace Quor {
namespace {
const Driver::Command Slay("slay", [](const std::string&, Driver::Reply&) {
    auto b = BattleManager::Instance();
    if (!b) {
        return;
    }
    // Walks a copy, so the loop stays valid if a death changes the manager's own list.
    for (auto e : std::vector(b->GetEnemyList())) {
        if (e && !e->IsDead() && e->IsActiveAndEnabled()) {
            UnitDamageParameter p(10000000);
            e->Damage(p);
        }
    }
});
const Driver::Command Heal("heal", [](const std::string&, Driver::Reply&) {
    auto b = BattleManager::Instance();
    if (b && b->PlayerInstance) {
        b->PlayerInstance->HitPoint = b->PlayerInstance->MaxHitPoint;
    }
});
const Driver::Command Skill("skill", [](const std::string& a, Driver::Reply&) {
    BattleManager::Instance()->PlayerInstance->AddSkillInfoToVeyras(std::stoi(a));
});
} // namespace
} // namespace Quor
