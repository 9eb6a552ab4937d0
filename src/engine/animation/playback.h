#pragma once

#include "base/shared.h"
#include "engine/reactive/stream.h"
#include "engine/scene/component.h"

#include <memory>
#include <string>

namespace Quor {

struct AnimationClip;
class Poser;

/// The base of the components that play over time. Their clocks and events run in the loop's animation phase, whether
/// or not anything is drawn. Poses are written last, so what a late update switches on is never seen unposed.
class Playback : public Component {
public:
    /// Runs on at time scale 0.
    bool IsUnscaled = false;

protected:
    Playback();
    ~Playback() override;

    void OnEnable() override;
    virtual void Advance(float seconds) {}
    virtual void Pose() {}
    /// After everything is posed.
    virtual void Settle(float seconds) {}

    Poser& GetPoser();

private:
    friend class PlaybackSystem;

    float Delta() const;

    FIELDS(IsUnscaled)

    std::unique_ptr<Poser> _poser;
    bool _isListed = false;
};

/// How far one clip has played, in lengths of that clip. It counts on past the end.
struct Playhead {
    double Passes = 0;

    /// Moves on, and returns the names of the events it passed.
    std::vector<std::string> Advance(const AnimationClip& clip, float seconds);
};

} // namespace Quor
