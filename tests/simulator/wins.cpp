#include "tests/simulator/wins.h"

#include "base/text.h"
#include "network/api.h"
#include "protocol/battle_outcome.h"
#include "protocol/models/battle.h"
#include "protocol/wire/envelope.h"
#include "protocol/wire/formatter.h"
#include "tests/simulator/weather.h"
#include "tests/simulator/witness.h"

#include <cstdlib>

namespace Quor::Wins {
namespace {

/// Outlives a restart. Stands from the moment when the end of a won battle is sent until the player hears the outcome.
constexpr const char* Note = "QUOR_WON_BATTLE";

void Judge(const char* fault) {
    if (std::getenv(Note) && !std::getenv(Weather::DamageNote)) {
        Witness::Report(fault);
    }
    Forget();
}

bool IsWin(const Http::Request& request) {
    using namespace Kestrel::Network;
    const std::string json = Wire::OpenRequest(request.Body, Api::CurrentCryptoKey());
    return Json::Deserialize<Server::Models::FinishBattleRequest>(json).BattleLog->Hp > 0;
}

} // namespace

void Follow(const Http::Request& request, int resultCode) {
    if (request.Url.ends_with("/battle/start_battle")) {
        Judge("a battle begins while the last one's win is not settled");
    }
    if (!request.Url.ends_with("/battle/finish_battle")) {
        return;
    }
    if (!MayEndLater(resultCode)) {
        Forget();
    } else if (IsWin(request) && !Weather::IsDiskFull()) {
        setenv(Note, "1", true);
    }
}

void JudgeAtHome() {
    Judge("a battle was won, and the player never heard the outcome");
}

void Forget() {
    unsetenv(Note);
}

} // namespace Quor::Wins
