#pragma once

/// Stands in for a phone's screen rotation. It keeps what it is told, and the window stays upright.
namespace Quor::ScreenRotation {

enum class Orientation { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

struct State {
    ScreenRotation::Orientation Orientation = Orientation::Portrait;
    /// Which ways the screen may turn by itself.
    bool AllowsPortrait = true;
    bool AllowsPortraitUpsideDown = false;
    bool AllowsLandscapeLeft = false;
    bool AllowsLandscapeRight = false;

    bool operator==(const State&) const = default;
};

inline State Current;

} // namespace Quor::ScreenRotation
