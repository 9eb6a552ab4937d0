#pragma once

namespace Quor {

/// Decides whether a software rasteriser can afford to smooth the world's edges, which doubles its work.
class SmoothingBudget {
public:
    bool AllowsSmoothing() const { return _restingFrames == 0; }

    /// Takes how long a frame took to draw.
    void Record(double seconds) {
        if (_restingFrames > 0) {
            --_restingFrames;
            return;
        }
        _overruns = seconds > AffordableSeconds ? _overruns + 1 : (_overruns > 0 ? _overruns - 1 : 0);
        if (_overruns == MostOverruns) {
            _overruns = 0;
            _restingFrames = FramesBeforeRetry;
        }
    }

private:
    static constexpr double AffordableSeconds = 0.013;
    static constexpr int MostOverruns = 20;
    static constexpr int FramesBeforeRetry = 3600;

    int _overruns = 0;
    int _restingFrames = 0;
};

} // namespace Quor
