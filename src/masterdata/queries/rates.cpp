/*
 * Reads constants as floats and keeps them in a memo as stored. `GetConstRate` goes through
 * `GetConstFloat`, so both share one entry per key and the scaling from thousandths is done on
 * each call.
 */
#include "masterdata/queries/rates.h"

#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/memo.h"
#include "masterdata/queries/tables.h"
#include "protocol/schema/game_constants.h"
#include "protocol/schema/game_constants_extensions.h"

namespace Quor::MasterUtility {

using namespace MasterData;

float GetConstRate(std::string_view key) {
    return ToPerThousand(GetConstFloat(key));
}

float GetConstFloat(std::string_view key) {
    static Memo<std::string, float> memo;
    return memo.Get(key, [&] { return GameConstantsExtensions::GetFloat(GetTable<GameConstants>(), key); });
}

} // namespace Quor::MasterUtility
