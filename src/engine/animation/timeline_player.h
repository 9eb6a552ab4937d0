#pragma once

#include "engine/animation/playback.h"
#include "engine/animation/timeline.h"

namespace Quor {

class AudioSource;

/// Plays a timeline on the nodes below it, or on those it is given. What it has set stays so when it stops.
class TimelinePlayer final : public Playback {
public:
    /// A run under way is given up without being reported as stopped.
    void SetTimeline(Shared<Timeline> timeline);
    const Shared<Timeline>& GetTimeline() const { return _timeline; }
    /// Where targets are looked for; at first the player's own node.
    void SetRoot(Ref<Node> root);
    /// Gives the tracks of that target a node from anywhere. An empty node mutes them.
    void Bind(std::string_view target, Ref<Node> node);

    /// From the start, whose pose is shown at once; a paused run is resumed instead.
    void Play();
    void Pause();
    void Resume();
    /// Drops the signals still to come and cuts off the sounds. Disabling the player does this too.
    void Stop();
    bool IsPlaying() const { return _phase == Phase::Playing; }

    float Duration() const { return _timeline ? _timeline->Length : 0; }
    float Time() const { return static_cast<float>(_time); }
    /// The signals that a jump forward passes are sent, in order, with the next step. The sounds are left out.
    void SetTime(float seconds);

    /// Once for every run, whether it came to its end or was stopped.
    Stream<> OnStopped() const { return _onStopped; }
    /// The values of the signals of that name.
    Stream<float> OnSignal(std::string name) const;

    bool PlayOnEnable = false;
    /// From 0 to 1, for each sound as it starts. Without it they play at full volume.
    std::function<float(const AudioClip&)> VolumeOf;

private:
    enum class Phase { Stopped, Playing, Paused };

    struct Binding {
        std::string Target;
        Ref<Node> Bound;
        /// What the timeline last made of it, so that the game may hide it meanwhile.
        std::optional<bool> IsActivated;
    };

    void OnEnable() override;
    void OnDisable() override;
    void Advance(float seconds) override;
    void Pose() override;

    void Begin();
    void Finish();
    void ShowActivations();
    void ShowAnimations();
    void PlayDueSounds();
    void SendDueSignals();
    Binding& BindingOf(std::string_view target);

    Shared<Timeline> _timeline;
    FIELDS(_timeline, PlayOnEnable)

    Ref<Node> _root;
    Ref<AudioSource> _speaker;
    std::vector<Binding> _bindings;
    Phase _phase = Phase::Stopped;
    double _time = 0;
    std::size_t _nextSound = 0;
    std::size_t _nextSignal = 0;
    bool _needsPose = false;
    Subject<> _onStopped;
    Subject<Timeline::Signal> _onSignal;
};

} // namespace Quor
