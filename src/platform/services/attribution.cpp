/*
 * Records what the game reports in one journal in memory, and logs events and revenues while the
 * configuration asks for verbose output.
 */
#include "platform/services/attribution.h"

#include "base/log.h"
#include "engine/loop/loop.h"

namespace Quor::Attribution {
namespace {

Journal journal;

// Assigns to the journal in place, so a reference from `Received` stays valid and shows it
// emptied.
const Loop::System system(Loop::Phase::Input, nullptr, [] { journal = {}; });

void LogIfVerbose(const std::string& message) {
    if (journal.Config && journal.Config->LogLevel == LogLevel::Verbose) {
        Log::Info("Attribution stand-in: " + message);
    }
}

} // namespace

void Start(Config config) {
    journal.Config = std::move(config);
}

void SetDeviceToken(std::string token) {
    journal.DeviceToken = std::move(token);
}

void Track(Event event) {
    // Logged first, because the next line moves the event away.
    LogIfVerbose("event " + event.Token);
    journal.Events.push_back(std::move(event));
}

void Track(AdRevenue revenue) {
    LogIfVerbose("advertisement revenue from " + revenue.Network);
    journal.AdRevenues.push_back(std::move(revenue));
}

const Journal& Received() {
    return journal;
}

} // namespace Quor::Attribution
