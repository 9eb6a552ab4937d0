#include "tests/simulator/wins.h"

#include "app/tutorial_manager.h"
#include "base/text.h"
#include "network/api.h"
#include "protocol/models/battle.h"
#include "protocol/wire/envelope.h"
#include "protocol/wire/formatter.h"
#include "tests/simulator/weather.h"
#include "tests/simulator/witness.h"

#include <cstdlib>

namespace Quor::Wins {
namespace {

/// Outlives a restart. Holds the battle whose end has been sent, until the game gets the answer.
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

void Follow(const Http::Request& request, bool isAnswered) {
    if (request.Url.ends_with("/battle/start_battle")) {
        Judge("a battle begins while the last one's win is not settled");
    }
    if (!request.Url.ends_with("/battle/finish_battle") || TutorialManager::Instance()->IsPlayTutorial()) {
        return;
    }
    if (isAnswered) {
        Forget();
    } else if (IsWin(request) && !Weather::IsDiskFull()) {
        setenv(Note, "1", true);
    }
}

void JudgeAtHome() {
    Judge("a battle was won, and the game never heard the outcome");
}

void Forget() {
    unsetenv(Note);
}

} // namespace Quor::Wins
