/*
 * Forwards events, revenue and the push token to the attribution service. Initialize picks the
 * environment from master data and starts the service with the app token from the service
 * settings. Each reporting method then turns its arguments into one message and hands it over at
 * once, keeping nothing here, so the flag for the single start is the only state.
 */
#include "app/services/adjust_manager.h"

#include "masterdata/queries/constants.h"
#include "platform/services/attribution.h"
#include "platform/services/stand_in.h"

namespace Quor {
namespace {

constexpr int ProductionEnvironment = 1;
constexpr float MicrosPerUnit = 1'000'000;
constexpr const char* AdRevenueSource = "admob_sdk";

} // namespace

void AdjustManager::Initialize() {
    if (_isInitialized) {
        return;
    }
    using namespace Attribution;
    // Any value of the constant other than 1 selects the sandbox, and verbose logging with it.
    const bool isProduction = MasterUtility::GetConstInt("adjust_environment") == ProductionEnvironment;
    Attribution::Start({.AppToken = ServiceSettings::Load().AttributionAppToken,
                        .Environment = isProduction ? Environment::Production : Environment::Sandbox,
                        .LogLevel = isProduction ? LogLevel::Suppress : LogLevel::Verbose});
    _isInitialized = true;
}

void AdjustManager::TrackEvent(std::string token) {
    Attribution::Track(Attribution::Event{.Token = std::move(token)});
}

// The price goes out unscaled, unlike the ad value in TrackAdRevenue.
void AdjustManager::TrackPurchaseEvent(std::string token, double currencyPrice, std::string currency,
                                       std::string transactionId) {
    Attribution::Track(Attribution::Event{.Token = std::move(token),
                                          .Revenue = currencyPrice,
                                          .Currency = std::move(currency),
                                          .TransactionId = std::move(transactionId)});
}

// An `adValue` of 1'250'000 is reported as 1.25. The float keeps about seven significant digits,
// so very large amounts are rounded.
void AdjustManager::TrackAdRevenue(std::int64_t adValue, std::string currencyCode, std::string adSourceName) {
    Attribution::Track(Attribution::AdRevenue{.Source = AdRevenueSource,
                                              .Revenue = static_cast<float>(adValue) / MicrosPerUnit,
                                              .Currency = std::move(currencyCode),
                                              .Network = std::move(adSourceName)});
}

void AdjustManager::SetDeviceToken(std::string pushToken) {
    Attribution::SetDeviceToken(std::move(pushToken));
}

} // namespace Quor
