/*
 * Creates the framework's node, applies the server profile of the settings and measures the frame
 * rate by counting updates. A newly set profile is also stored in the shared settings, where later
 * readers find it.
 */
#include "framework/kestrel_framework.h"

#include "engine/loop/time.h"
#include "framework/api_link.h"
#include "framework/framework_settings.h"

namespace Quor {

void FrameRate::SetFrameRate(int frameRate) {
    _defaultFrameRate = frameRate;
    SetFrameRateDefault();
}

void FrameRate::SetFrameRateDefault() const {
    Time::SetFrameRate(_defaultFrameRate);
}

void FrameRate::Start() {
    SetFrameRateDefault();
    _prevTime = Time::Realtime();
}

void FrameRate::Update() {
    constexpr double MeasuredSeconds = 0.5;
    const double elapsed = Time::Realtime() - _prevTime;
    if (elapsed >= MeasuredSeconds) {
        // 30 frames in 0.5 seconds give 60.
        _current = static_cast<float>(_frameCount / elapsed);
        _frameCount = 0;
        _prevTime = Time::Realtime();
    }
    // Counted after the reset, so the frame that ends one measurement is the first of the next and
    // is not counted twice.
    ++_frameCount;
}

namespace Kestrel {

void KestrelFramework::Init() {
    Node::Create("KestrelFramework")->AddComponent<KestrelFramework>();
    SetDefaultServerProfile();
}

void KestrelFramework::SetDefaultServerProfile() {
    // This is a copy, as SetServerProfile writes to the very field that is read here.
    if (const auto profile = FrameworkSettings::Object().CurrentProfile) {
        SetServerProfile(*profile);
    }
}

void KestrelFramework::SetServerProfile(const ServerProfile& profile) {
    FrameworkSettings::Object().CurrentProfile = profile;
    ApiLink::UseProfile(profile, PlatformId);
}

float KestrelFramework::GetCurrentFps() const {
    const auto meter = FrameRate();
    return meter ? meter->Current() : 0;
}

} // namespace Kestrel
} // namespace Quor
