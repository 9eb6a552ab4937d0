#pragma once

namespace Quor {

/// Decides whether a software rasteriser can afford to smooth the world's edges, which more than doubles its work.
class SmoothingBudget {
public:
    bool AllowsSmoothing() const { return _allowsSmoothing; }

    /// Takes how long a frame took to draw, as a share of the time between frames.
    void Record(double share) {
        const bool speaksForChange =
            _allowsSmoothing ? share > AffordableShare : share * CostOfSmoothing < AffordableShare;
        if (speaksForChange) {
            ++_evidence;
        } else if (_evidence > 0) {
            --_evidence;
        }
        if (_evidence == (_allowsSmoothing ? FramesToStop : FramesToResume)) {
            _allowsSmoothing = !_allowsSmoothing;
            _evidence = 0;
        }
    }

private:
    static constexpr double AffordableShare = 0.75;
    static constexpr double CostOfSmoothing = 3;
    static constexpr int FramesToStop = 6;
    static constexpr int FramesToResume = 600;

    bool _allowsSmoothing = true;
    int _evidence = 0;
};

} // namespace Quor
