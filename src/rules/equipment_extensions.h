#pragma once

#include "base/shared.h"
#include "protocol/local_app_const.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/fwd.h"

#include <map>
#include <string>

/// Questions about an owned piece of equipment. Every call reads the tables and stores afresh.
namespace Quor::UserEquipmentExtensions {

using Piece = Shared<Server::Models::UserEquipment>;

/// The store's current record of the same piece, or null once it is gone.
Piece GetRenew(const Piece& piece);
/// The wearer's master id, or 0.
int GetVeyraId(const Piece& piece);
/// Whether an agent other than that one wears it. Without a target it is false.
bool IsEquippedOther(const Piece& piece, int targetVeyraId);

/// "Lv.12".
std::string GetLevelText(const Piece& piece);
/// "Lv.12/30" or "12/30".
std::string GetLevelAndMaxText(const Piece& piece, bool isShowCaption);
int GetMaxLevel(const Piece& piece);
bool IsLevelLimit(const Piece& piece);

MasterData::EquipmentLevel GetEquipmentNextLevel(const Piece& piece);
/// These two give the full price.
int GetLevelUpRequireGold(const Piece& piece);
std::map<int, int> GetLevelUpRequireItemIdDict(const Piece& piece);
/// These three take campaigns into account.
bool HasLevelUpGold(const Piece& piece);
bool HasLevelUpItem(const Piece& piece);
bool CanLevelUp(const Piece& piece);

} // namespace Quor::UserEquipmentExtensions

namespace Quor::EquipmentExtensions {

std::string GetName(const MasterData::Equipment& equipment);

/// Whether the player's level has opened that slot of the type, counting from 1.
bool IsSlotOpen(LocalAppConst::EquipmentType type, int slotNumber);
/// Names the level that opens it.
std::string GetSlotUnlockText(LocalAppConst::EquipmentType type, int slotNumber);

} // namespace Quor::EquipmentExtensions
