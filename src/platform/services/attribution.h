#pragma once

#include <optional>
#include <string>
#include <vector>

/// Stands in for an attribution service. It keeps in memory what a real one would send.
namespace Quor::Attribution {

enum class Environment { Sandbox, Production };
enum class LogLevel { Verbose, Info, Suppress };

struct Config {
    std::string AppToken;
    Attribution::Environment Environment = Environment::Sandbox;
    Attribution::LogLevel LogLevel = LogLevel::Info;
};

struct Event {
    std::string Token;
    double Revenue = 0;
    std::string Currency;
    std::string TransactionId;
};

struct AdRevenue {
    std::string Source;
    double Revenue = 0;
    std::string Currency;
    std::string Network;
};

struct Journal {
    std::optional<Attribution::Config> Config;
    std::string DeviceToken;
    std::vector<Event> Events;
    std::vector<AdRevenue> AdRevenues;
};

void Start(Config config);
void SetDeviceToken(std::string token);
void Track(Event event);
void Track(AdRevenue revenue);

/// Everything it was told in this run.
const Journal& Received();

} // namespace Quor::Attribution
