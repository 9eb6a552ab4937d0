#pragma once

#include "engine/engine.h"
#include "engine/physics/contacts.h"
#include "framework/core/component_base.h"
#include "persistence/records/local_battle_save_data.h"
#include "protocol/master_const.h"
#include "protocol/schema/npcs.h"
#include "widgets/characters/battle_behaviour.h"

#include <functional>

namespace Quor {

class Player;

/// A character who waits in the field with an offer, and leaves once the player has walked up and answered it.
class NPC final : public Kestrel::ComponentBase, public ContactListener, public BattleBehaviour {
public:
    using NPCType = MasterConst::NPCType;
    using AppearType = NpcAppearType;

    /// Begins an appearance. `postExitNPC` runs when the character has left, and may be empty.
    void Initialize(int npcId, AppearType appearType, std::function<void()> postExitNPC = {});

    /// These draw a skill that is of use to the party, and give 0 when there is none.
    static int GetNpcSingleRandomSkill(int npcId);
    static int GetGroupRandomSkill(int group);

    /// What a devil asks, by its rate in thousandths. It never takes the last point.
    static int GetDevilPrice(int maxHp, int rate);

private:
    void OnTriggerEnter(Ref<Collider> other) override { Contact(other); }
    void OnTriggerStay(Ref<Collider> other) override { Contact(other); }
    void Contact(Ref<Collider> other);
    Task<> Meet(Ref<Player> player);
    Task<> MakeOffer(Ref<Player> player);
    Task<> Exit();

    Task<> OfferBlessing(Ref<Player> player);
    Task<> OfferPact(Ref<Player> player);
    Task<> OfferLesson(Ref<Player> player);
    Task<> OfferWares();
    Task<> OfferSpins(Ref<Player> player);

    Ref<Collider> _collider;
    FIELDS(_collider)

    MasterData::Npc _npc;
    AppearType _appearType = AppearType::Wave;
    std::function<void()> _postExitNPC;
    bool _isCheckPlayer = false;
};

} // namespace Quor
