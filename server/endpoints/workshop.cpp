/*
 * Answers four workshop requests: merging three pieces of equipment into a better one, breaking
 * pieces down, crafting items from a recipe and giving a weapon an attribute. Each handler checks
 * the request with `Require`, changes the account through the `Player`, and returns what
 * `player.Report` builds for its response type. The two handlers that destroy equipment share
 * `Consume`, which removes the pieces before the later checks run, so they count on a refusal
 * undoing the whole request.
 */
#include "protocol/models/equipment.h"
#include "protocol/models/home.h"
#include "protocol/request_limits.h"
#include "protocol/schema/disassemblies.h"
#include "protocol/schema/equipment_levels.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/recipes.h"
#include "protocol/workshop_rules.h"
#include "server/endpoint.h"
#include "server/rules/rewards/deeds.h"

#include <algorithm>

namespace Quor::LocalServer {
namespace {

using namespace Models;

MasterData::Equipment RowOf(const Player& player, const UserEquipment& piece) {
    return player.Data.Get<MasterData::Equipments>().Find(static_cast<int>(piece.EquipmentId));
}

WorkshopRules::LevelCosts LevelCostsOf(const Player& player, const UserEquipment& piece) {
    return WorkshopRules::SumLevelCosts(player.Data.Get<MasterData::EquipmentLevels>(),
                                        RowOf(player, piece).EquipmentLevel(), static_cast<int>(piece.Level));
}

/// Takes unworn pieces out of the account. One that is named twice is gone the second time, and so refused.
Records<UserEquipment> Consume(Player& player, const SharedList<int>& userEquipmentIds) {
    Records<UserEquipment> pieces;
    for (const int id : userEquipmentIds) {
        const auto piece = player.OwnedPiece(id);
        Require(piece->EquipUserVeyraId == 0, Code::EquipmentCannotCompose);
        // Only the account's entry goes. `piece` still holds the record, so callers can read its
        // level and attribute afterwards.
        std::erase(player.Account.Equipments.Items(), piece);
        pieces.push_back(piece);
    }
    return pieces;
}

// Gives back what a piece's levels cost, in free gold and in one kind of item, both taken from the
// same sum.
void RefundLevels(Player& player, const UserEquipment& piece) {
    const WorkshopRules::LevelCosts costs = LevelCostsOf(player, piece);
    player.Award(LocalAppConst::ItemId::FreeGold, costs.Gold);
    player.Award(costs.ItemId, costs.ItemQuantity);
}

ComposeEquipmentResponse ComposeEquipment(Player& player, const ComposeEquipmentRequest& request) {
    const auto pieces = Consume(player, {request.UserEquipmentId1, request.UserEquipmentId2, request.UserEquipmentId3});
    const auto used = WorkshopRules::UsedPiece(pieces);
    // Zero means that nothing comes after this equipment, so it cannot be merged further.
    const int nextId = RowOf(player, *used).NextEquipment();
    Require(nextId != 0, Code::EquipmentCannotCompose);
    for (const auto& piece : pieces) {
        // The used piece passes through this check too, so its own `State` must be 0 as well. Only
        // its refund is skipped.
        Require(piece->EquipmentId == used->EquipmentId && piece->State == 0, Code::EquipmentCannotCompose);
        if (piece != used) {
            RefundLevels(player, *piece);
        }
    }
    // A stone may have paid for an element, so it outlasts better pieces without one.
    const auto elemental =
        WorkshopRules::UsedPiece(pieces.Where([](const auto& piece) { return piece->Attribute != 0; }));
    // If the attributes are 0, 3 and 0, just the second piece passes the filter and the new one
    // gets 3. If all are 0, `elemental` is null and it gets 0.
    const auto made = player.GiveEquipment(nextId, elemental ? static_cast<int>(elemental->Attribute) : 0);
    // The levels of the used piece live on here, which is why the loop above did not refund them.
    // Doing both would pay for them twice.
    made->Level = used->Level;
    CountDeed(player, Deed::Synthesize);

    auto reply = player.Report<ComposeEquipmentResponse>();
    reply.UserEquipment = made;
    return reply;
}

DecomposeEquipmentResponse DecomposeEquipment(Player& player, const DecomposeEquipmentRequest& request) {
    const int count = request.UserEquipmentIds.Count();
    Require(count >= 1 && count <= player.Data.Int("weapons_disassembly_limit"), Code::InvalidArgument);
    for (const auto& piece : Consume(player, request.UserEquipmentIds)) {
        const auto row = player.Data.Get<MasterData::Disassemblies>().First(&MasterData::Disassembly::BaseItemId,
                                                                            piece->EquipmentId);
        Require(row.IsValid(), Code::EquipmentCannotCompose);
        // The level costs go into the yield itself, so `RefundLevels` must not be called here as
        // well.
        for (const auto& [itemId, quantity] : WorkshopRules::DisassemblyYield(row, LevelCostsOf(player, *piece))) {
            player.Award(itemId, quantity);
        }
    }
    return player.Report<DecomposeEquipmentResponse>();
}

ReceiveTimeBonusResponse ComposeItem(Player& player, const ComposeItemRequest& request) {
    const auto recipe = player.Data.Get<MasterData::Recipes>().Find(request.RecipeId);
    Require(recipe.IsValid() && request.ComposeCount >= 1 && request.ComposeCount <= MostAtOnce, Code::InvalidArgument);
    for (const ItemObject& material : WorkshopRules::MaterialsOf(recipe)) {
        // The product is formed in 64 bits, so a large material count cannot overflow an `int`. A
        // recipe that needs 20 of a material, made 3 times, spends 60.
        player.Spend(material.ItemId, std::int64_t{material.ItemCount} * request.ComposeCount);
    }
    player.Award(recipe.CreateItem(), request.ComposeCount);
    CountDeed(player, Deed::Synthesize, request.ComposeCount);
    return player.Report<ReceiveTimeBonusResponse>();
}

ComposeAttributeResponse ComposeAttribute(Player& player, const ComposeAttributeRequest& request) {
    const auto piece = player.OwnedPiece(request.UserEquipmentId);
    const bool isWeapon = piece->EquipmentType == static_cast<int>(LocalAppConst::EquipmentType::Weapon);
    const auto offered = WorkshopRules::AttributesOfStone(request.ItemId);
    const auto wanted = static_cast<LocalAppConst::AttributeType>(request.Attribute);
    // The attribute comes from the client as a bare number, so it must be among those that the
    // stone offers. An empty offer fails the same test.
    Require(isWeapon && std::ranges::find(offered, wanted) != offered.end(), Code::EquipmentCanNotAttributeAssignment);
    // Without this, a stone could be spent on a weapon that stays as it was.
    Require(piece->Attribute != request.Attribute, Code::EquipmentSameAttributeAssignment);
    player.Spend(request.ItemId, 1);
    piece->Attribute = request.Attribute;

    auto reply = player.Report<ComposeAttributeResponse>();
    reply.UserEquipments.push_back(piece);
    return reply;
}

const Endpoints WorkshopEndpoints{
    {"/equipment/compose_equipment", ComposeEquipment},
    {"/equipment/decompose_equipment", DecomposeEquipment},
    {"/item/compose_item", ComposeItem},
    {"/item/compose_attribute", ComposeAttribute},
};

} // namespace
} // namespace Quor::LocalServer
