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

using namespace Kestrel::Network;

/// Outlives a restart. Stands from the moment when the end of a won battle is sent until the player hears the outcome.
constexpr const char* Note = "QUOR_WON_BATTLE";

/// Holds the id of a battle that the server may count as a retreat, though the player did not hear of it and fights on.
constexpr const char* RetreatNote = "QUOR_LEFT_BATTLE";

void Judge(const char* fault) {
    if (std::getenv(Note) && !std::getenv(Weather::DamageNote)) {
        Witness::Report(fault);
    }
    Forget();
}

/// A retreat is reported in the same words.
Server::Models::FinishBattleRequest ReadEnd(const Http::Request& request) {
    const std::string json = Api::UseEncrypt ? Wire::OpenRequest(request.Body, Api::CurrentCryptoKey()) : request.Body;
    return Json::Deserialize<Server::Models::FinishBattleRequest>(json);
}

bool IsWin(const Server::Models::FinishBattleRequest& end) {
    const char* retreat = std::getenv(RetreatNote);
    return end.BattleLog->Hp > 0 && !(retreat && end.TransactionId == retreat);
}

} // namespace

void Follow(const Http::Request& request, int resultCode) {
    if (request.Url.ends_with("/battle/start_battle")) {
        Judge("a battle begins while the last one's win is not settled");
    }
    if (request.Url.ends_with("/battle/cancel_battle") && resultCode == ResultCode::NoAnswer) {
        setenv(RetreatNote, ReadEnd(request).TransactionId.Text().c_str(), true);
    }
    if (!request.Url.ends_with("/battle/finish_battle")) {
        return;
    }
    if (!MayEndLater(resultCode)) {
        Forget();
    } else if (IsWin(ReadEnd(request)) && !Weather::IsDiskFull()) {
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
