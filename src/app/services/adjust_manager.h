#pragma once

#include "framework/core/singleton.h"

namespace Quor {

/// The tokens under which the attribution service knows the game's events.
namespace EventConstants {

constexpr const char* DeviceRegistration = "f5gzk0";
constexpr const char* TitleLogin = "k2rw8d";
constexpr const char* TutorialClear = "w1dme9";
constexpr const char* NormalQuestStart = "b4uiq8";
constexpr const char* HardQuestStart = "p8ta5e";
constexpr const char* EventQuestStart = "c6jyu1";
constexpr const char* NormalQuestClear = "s7oxa3";
constexpr const char* HardQuestClear = "h3nq7u";
constexpr const char* EventQuestClear = "z9vbo2";
constexpr const char* PurchaseEvent = "n0epz5";

} // namespace EventConstants

/// Reports events and revenue to the attribution service.
class AdjustManager final : public Singleton<AdjustManager> {
public:
    /// Starts the service, once. Needs the downloaded master data.
    void Initialize();
    bool IsInitialized() const { return _isInitialized; }

    void TrackEvent(std::string token);
    void TrackPurchaseEvent(std::string token, double currencyPrice, std::string currency, std::string transactionId);
    /// `adValue` is in millionths of the currency's unit.
    void TrackAdRevenue(std::int64_t adValue, std::string currencyCode, std::string adSourceName);
    void SetDeviceToken(std::string pushToken);

private:
    bool _isInitialized = false;
};

} // namespace Quor
