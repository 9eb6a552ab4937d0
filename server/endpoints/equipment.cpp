/*
 * Puts gear on agents, takes it off and raises its level. Where a piece is worn is stored in the
 * piece itself, as the wearer's id and a slot number, both 0 when nobody wears it. The two wearing
 * handlers work through a Dresser, which checks the agent and the slot, frees the slot and
 * collects the moved pieces in its reply. Leveling does not touch the wearer; it charges gold and
 * material for the level reached.
 */
#include "protocol/models/equipment.h"
#include "protocol/equipment_slots.h"
#include "protocol/schema/equipment_levels.h"
#include "protocol/schema/equipments.h"
#include "server/endpoint.h"
#include "server/rules/rewards/deeds.h"
#include "server/rules/tables/campaigns.h"

#include <set>

namespace Quor::LocalServer {
namespace {

using namespace Models;
using LocalAppConst::EquipmentType;

/// Changes what one agent wears, and lists every piece that moves.
class Dresser {
public:
    // Refuses an agent that the account does not hold, so the later moves need not check the
    // wearer again.
    Dresser(Player& player, int userVeyraId) : _player(player), _userVeyraId(userVeyraId) {
        Require(FindBy(player.Account.Veyras, &UserVeyra::Id, userVeyraId), Code::InvalidArgument);
    }

    // Slots are numbered separately for each equipment type, so this match alone does not tell
    // which type's slot it is. PutOn compares the type itself.
    bool Holds(const UserEquipment& piece, int slot) const {
        return piece.EquipUserVeyraId == _userVeyraId && piece.SlotNumber == slot;
    }

    void PutOn(const Shared<UserEquipment>& piece, int slot) {
        RequireOpen(static_cast<EquipmentType>(piece->EquipmentType), slot);
        for (const auto& occupant : _player.Account.Equipments.View()) {
            if (occupant->EquipmentType == piece->EquipmentType && Holds(*occupant, slot)) {
                TakeOff(occupant);
            }
        }
        // The slot must be freed before this move. The other way round, the loop would find the
        // new piece in the slot and take it off again. If another agent wore the piece,
        // overwriting the two fields takes it from that agent.
        Move(piece, _userVeyraId, slot);
        CountDeed(_player, Deed::WearGear);
    }

    void TakeOff(const Shared<UserEquipment>& piece) { Move(piece, 0, 0); }

    SetEquipmentResponse Reply;

private:
    void RequireOpen(EquipmentType type, int slot) const {
        const auto constant = [&](std::string_view key) { return _player.Data.Int(key); };
        // The range is checked first, so UnlockLevel is asked only about a slot that the type has.
        Require(slot >= 1 && slot <= EquipmentSlots::Count(type), Code::InvalidArgument);
        Require(_player.User.Level >= EquipmentSlots::UnlockLevel(type, slot, constant), Code::InvalidArgument);
    }

    void Move(const Shared<UserEquipment>& piece, int userVeyraId, int slot) {
        piece->EquipUserVeyraId = userVeyraId;
        piece->SlotNumber = slot;
        // A piece can move twice in one request, as when it is put on in the slot it already
        // fills. It is listed once, and the shared record shows its final place.
        if (!Reply.UserEquipments.Contains(piece)) {
            Reply.UserEquipments.push_back(piece);
        }
    }

    Player& _player;
    int _userVeyraId;
};

SetEquipmentResponse SetEquipment(Player& player, const SetEquipmentRequest& request) {
    Dresser dresser(player, request.UserVeyraId);
    const auto piece = player.OwnedPiece(request.UserEquipmentId);
    const int slot = request.SlotNumber.value_or(1);
    // The request works as a switch: naming the slot where this agent already wears the piece
    // takes it off. Without a slot number, slot 1 is meant.
    if (dresser.Holds(*piece, slot)) {
        dresser.TakeOff(piece);
    } else {
        dresser.PutOn(piece, slot);
    }
    return dresser.Reply;
}

SetEquipmentResponse SetMultiEquipment(Player& player, const SetMultiEquipmentRequest& request) {
    Dresser dresser(player, request.UserVeyraId);
    std::set<int> named;
    std::map<std::int64_t, int> slotsTaken;
    for (const int id : request.UserEquipmentIds) {
        // A repeated id would be counted as a second piece and moved on to the next slot, so it is
        // refused.
        Require(named.insert(id).second, Code::InvalidArgument);
        const auto piece = player.OwnedPiece(id);
        // Slots are handed out from 1 within each type, in request order. Two pieces of one type
        // and then one of another get slots 1, 2 and 1. Worn pieces in slots not reached here stay
        // on.
        dresser.PutOn(piece, ++slotsTaken[piece->EquipmentType]);
    }
    return dresser.Reply;
}

ReinforceEquipmentResponse ReinforceEquipment(Player& player, const ReinforceEquipmentRequest& request) {
    const auto piece = player.OwnedPiece(request.UserEquipmentId);
    const auto row = player.Data.Get<MasterData::Equipments>().Find(static_cast<int>(piece->EquipmentId));
    Require(piece->Level < row.LimitLevel(), Code::EquipmentCannotReinforce);
    ++piece->Level;
    CountDeed(player, Deed::LevelUpGear);

    // The piece already has its new level here, so going from level 4 to 5 pays the row for level
    // 5, in the level group that the equipment's own row names.
    const auto price = player.Data.Get<MasterData::EquipmentLevels>().First(
        [&](const auto& level) { return level.GroupId() == row.EquipmentLevel() && level.Level() == piece->Level; });
    const auto discounted = [&](int amount, CampaignType type) {
        return Discounted(player, amount, type, TargetQuestType::EquipEnhancement);
    };
    player.Spend(LocalAppConst::ItemId::FreeGold, discounted(price.RequireGold(), CampaignType::Gold));
    player.Spend(price.RequireItem(), discounted(price.RequireItemQuantity(), CampaignType::Material));

    auto reply = player.Report<ReinforceEquipmentResponse>();
    reply.UserEquipment = piece;
    reply.UserItem = FindBy(player.Account.Items, &UserItem::ItemId, price.RequireItem());
    return reply;
}

const Endpoints EquipmentEndpoints{
    {"/character/set_equipment", SetEquipment},
    {"/character/set_multi_equipment", SetMultiEquipment},
    {"/equipment/reinforce_equipment", ReinforceEquipment},
};

} // namespace
} // namespace Quor::LocalServer
