#pragma once

#include "framework/core/singleton.h"

namespace Quor {

/// Sets the target frame rate and measures the real one.
class FrameRate final : public Component {
public:
    /// Frames per second over the last half second or so; 0 before the first measurement.
    float Current() const { return _current; }

    /// The rate also becomes the default.
    void SetFrameRate(int frameRate);
    void SetFrameRateDefault() const;

private:
    void Start() override;
    void Update() override;

    int _frameCount = 0;
    double _prevTime = 0;
    float _current = 0;
    int _defaultFrameRate = 60;
};

namespace Kestrel {

struct ServerProfile;

/// The framework's own object, which lives for the whole run.
class KestrelFramework final : public Singleton<KestrelFramework> {
public:
    using Requires = Quor::FrameRate;

    /// The server knows this client as an Android one.
    static constexpr std::string_view PlatformId = "2";

    /// The program calls it once, before the first scene, and then hands over its profile.
    static void Init();

    /// Applies the profile of the framework settings, if they have one.
    static void SetDefaultServerProfile();
    static void SetServerProfile(const ServerProfile& profile);

    /// These are empty and 0 once the frame-rate component has been removed.
    Ref<Quor::FrameRate> FrameRate() const { return GetComponent<Quor::FrameRate>(); }
    float GetCurrentFps() const;
};

} // namespace Kestrel
} // namespace Quor
