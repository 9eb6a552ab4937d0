#pragma once

#include "base/date_time.h"
#include "protocol/schema/fwd.h"

#include <cstdint>
#include <vector>

namespace Quor::MasterUtility {

// Times are Unix seconds, and a default `DateTime` means the server's now.

/// (0, 0) is always open; any other term is open strictly between its ends.
bool IsLimitTimeClear(std::int64_t startAt, std::int64_t endAt);
bool IsLimitTimeClear(std::int64_t startAt, std::int64_t endAt, DateTime now);
bool IsLeftPastTime(std::int64_t time1, std::int64_t time2);
/// The time as a local date-time.
DateTime DataEndTime(std::int64_t time);
bool IsTargetCountry(int eventManagementId);
/// Tests the event's term, or the given one when the event id is 0.
bool IsHoldEvent(int eventManagementId, std::int64_t startAt, std::int64_t endAt, DateTime dateTime);
/// Whether a dated row is on offer to this player now.
bool IsCheckLimitTimeAndCountry(std::int64_t startAt, std::int64_t endAt, int eventManagementId);
/// The events held in the player's country.
std::vector<MasterData::EventManagement> GetCheckLimitTimeAndCountryEventList();
std::vector<MasterData::EventManagement> GetCheckLimitTimeAndCountryEventList(DateTime dateTime);
/// The agent's event bonuses as of `dateTime`.
std::vector<MasterData::ChapterBuff> GetChapterBuffList(int veyraId, DateTime dateTime);
/// Only the packs on sale now.
std::vector<MasterData::ShopPack> GetShopPackList(int shopId);
/// Whether a box gacha is still open although its event is over.
bool ShowBoxEvent();

} // namespace Quor::MasterUtility
