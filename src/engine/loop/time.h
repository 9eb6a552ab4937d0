#pragma once

namespace Quor {

/// The loop's clocks, in seconds. They stand still within a frame.
class Time {
public:
    /// The length of this frame times the scale; inside a fixed step, the step.
    static float Delta() { return _delta; }
    static float UnscaledDelta() { return _unscaledDelta; }
    static double Now() { return _now; }
    static double UnscaledNow() { return _unscaledNow; }
    static int FrameCount() { return _frameCount; }

    /// Like `UnscaledNow`, but long frames count in full.
    static double Realtime() { return _realtime; }

    /// Takes effect with the next frame.
    static void SetScale(float scale) { _scale = scale > 0 ? scale : 0; }
    static float Scale() { return _scale; }

    static void SetFixedStep(float seconds) { _fixedStep = seconds; }
    static float FixedStep() { return _fixedStep; }

    static void SetFrameRate(int framesPerSecond) { _frameRate = framesPerSecond; }
    static int FrameRate() { return _frameRate; }

    /// Virtual time, the default, has frames of exactly one over the frame rate and waits for background work. A
    /// program with a window switches it off.
    static void SetVirtual(bool isVirtual) { _isVirtual = isVirtual; }
    static bool IsVirtual() { return _isVirtual; }

private:
    friend class Loop;

    static constexpr float DefaultFixedStep = 0.02f;
    static constexpr int DefaultFrameRate = 60;

    static inline float _delta = 0;
    static inline float _unscaledDelta = 0;
    static inline double _now = 0;
    static inline double _unscaledNow = 0;
    static inline double _realtime = 0;
    static inline int _frameCount = 0;
    static inline float _scale = 1;
    static inline float _fixedStep = DefaultFixedStep;
    static inline int _frameRate = DefaultFrameRate;
    static inline bool _isVirtual = true;
};

/// Measures unscaled time while it runs.
class Stopwatch {
public:
    void Start() {
        if (!_isRunning) {
            _startedAt = Time::UnscaledNow();
            _isRunning = true;
        }
    }
    void Stop() {
        _banked = Seconds();
        _isRunning = false;
    }
    void Reset() { *this = {}; }
    void Restart() {
        Reset();
        Start();
    }

    bool IsRunning() const { return _isRunning; }
    double Seconds() const { return _banked + (_isRunning ? Time::UnscaledNow() - _startedAt : 0); }
    long Milliseconds() const { return static_cast<long>(Seconds() * 1000); }

private:
    double _banked = 0;
    double _startedAt = 0;
    bool _isRunning = false;
};

} // namespace Quor
