/*
 * Runs one clock over a timeline and brings the nodes, sounds and signals in line with it. A step
 * moves the time, shows the pose, plays the sounds that are due and then sends the signals, so
 * that subscribers find the pose of that moment. Two indices into the sorted cue lists tell what
 * is still to come. Subscribers may call back into the player at any send, so state is settled
 * before sending and looked at again afterwards.
 */
#include "engine/animation/timeline_player.h"

#include "engine/animation/poser.h"
#include "engine/audio/audio_source.h"

#include <algorithm>

namespace Quor {
namespace {

/// Frames that add up to the length must reach the end.
constexpr double Rounding = 1e-5;

bool IsBeingDestroyed(Ref<Node> node) {
    return node && (node->IsDestroyPending() || IsBeingDestroyed(node->Parent()));
}

template <class Cue>
std::size_t CountBefore(const std::vector<Cue>& cues, double time) {
    // In a sorted list this is also the index of the first cue not before the time: for cues at 0,
    // 1, 1 and 2, time 1 gives 1.
    return std::ranges::count_if(cues, [time](const Cue& cue) { return cue.Time < time; });
}

} // namespace

REGISTER_COMPONENT(TimelinePlayer);

void TimelinePlayer::SetTimeline(Shared<Timeline> timeline) {
    _timeline = std::move(timeline);
    _phase = Phase::Stopped;
    _time = 0;
    _needsPose = false;
}

void TimelinePlayer::SetRoot(Ref<Node> root) {
    if (std::exchange(_root, root) != root) {
        // This drops the nodes given through Bind as well, so they have to be bound again after
        // the root changes.
        _bindings.clear();
    }
}

void TimelinePlayer::Bind(std::string_view target, Ref<Node> node) {
    // The new entry has no IsActivated, so the next pose sets the active state of the new node
    // too.
    BindingOf(target) = {std::string(target), node};
}

void TimelinePlayer::Play() {
    if (_phase == Phase::Paused) {
        Resume();
    } else {
        Begin();
        Pose();
    }
}

void TimelinePlayer::Pause() {
    if (_phase == Phase::Playing) {
        _phase = Phase::Paused;
        if (_speaker) {
            _speaker->Pause();
        }
    }
}

void TimelinePlayer::Resume() {
    if (_phase == Phase::Paused) {
        _phase = Phase::Playing;
        if (_speaker) {
            _speaker->Resume();
        }
    }
}

void TimelinePlayer::Stop() {
    if (_speaker) {
        _speaker->Stop();
    }
    // Cleared before Finish, whose subscribers may start another run and ask for a pose of its
    // own.
    _needsPose = false;
    Finish();
}

void TimelinePlayer::SetTime(float seconds) {
    if (_phase == Phase::Stopped || !_timeline) {
        return;
    }
    _time = Clamp(seconds, 0.0F, Duration());
    _nextSound = CountBefore(_timeline->Sounds, _time);
    // Jumping forward leaves the index alone, so the passed signals are still due. Jumping back
    // lowers it: with signals at 1, 2 and 3 all sent, a jump to 2 gives min(3, 2) = 2, and only
    // the last is sent again.
    _nextSignal = std::min(_nextSignal, CountBefore(_timeline->Signals, _time + Rounding));
    _needsPose = true;
}

Stream<float> TimelinePlayer::OnSignal(std::string name) const {
    return _onSignal.Filter([name = std::move(name)](const Timeline::Signal& signal) { return signal.Name == name; })
        .Map([](const Timeline::Signal& signal) { return signal.Value; });
}

void TimelinePlayer::OnEnable() {
    Playback::OnEnable();
    if (PlayOnEnable) {
        Begin();
    }
}

void TimelinePlayer::OnDisable() {
    // Nobody wants the next act to start because the stage is being taken down.
    if (!IsBeingDestroyed(GetNode())) {
        Stop();
    }
}

void TimelinePlayer::Begin() {
    _phase = Phase::Playing;
    _time = 0;
    _nextSound = 0;
    _nextSignal = 0;
    _needsPose = true;
    for (Binding& binding : _bindings) {
        // Forgotten, so that the first pose of the run sets every activated target anew, whatever
        // the game has done to it since.
        binding.IsActivated.reset();
    }
}

void TimelinePlayer::Finish() {
    // The phase changes before the send, so a subscriber that calls Play begins a new run, and a
    // second Finish reports nothing.
    if (std::exchange(_phase, Phase::Stopped) != Phase::Stopped) {
        _onStopped.Send();
    }
}

void TimelinePlayer::Advance(float seconds) {
    if (!IsPlaying()) {
        return;
    }
    // With a length of 1, frames that add up to 0.999995 are within the rounding and land on
    // exactly 1.
    _time = _time + seconds + Rounding < Duration() ? _time + seconds : Duration();
    _needsPose = true;
    Pose();
    PlayDueSounds();
    SendDueSignals();
    // A subscriber may have paused, restarted or skipped.
    const bool hasSignalsLeft = _timeline && _nextSignal < _timeline->Signals.size();
    // A subscriber that skips to the end leaves the signals in between unsent; the run then lasts
    // one more step to send them.
    if (IsPlaying() && _time >= Duration() && !hasSignalsLeft) {
        // Does something only if a subscriber moved the time to the end, whose pose must be shown
        // before the run is reported as stopped.
        Pose();
        Finish();
    }
}

void TimelinePlayer::Pose() {
    if (std::exchange(_needsPose, false) && _timeline) {
        ShowAnimations();
        ShowActivations();
    }
}

void TimelinePlayer::ShowAnimations() {
    const auto sample = [this](const Timeline::Animation& animation) {
        if (const Ref<Node> node = BindingOf(animation.Target).Bound) {
            // A clip of length 2 that starts at 1 has made 1.5 passes at time 4. Before its start
            // the count is held at 0, which gives the first pose.
            const double passes = std::max(_time - animation.Start, 0.0) / animation.Clip->Length;
            GetPoser().Sample(*node, animation.Clip, animation.Clip->TimeAfter(passes));
        }
    };
    // The last sample of a property wins: that of the latest clip to have started, or else of the next to start.
    const auto& animations = _timeline->Animations;
    const auto upcoming = std::ranges::upper_bound(animations, _time, {}, &Timeline::Animation::Start);
    // Those to come go first and in reverse, so the nearest wins among them. For starts at 0, 2
    // and 5, time 3 samples 5, 0, 2.
    std::for_each(animations.rbegin(), std::make_reverse_iterator(upcoming), sample);
    std::for_each(animations.begin(), upcoming, sample);
    GetPoser().Commit();
}

void TimelinePlayer::ShowActivations() {
    // The copy keeps the list alive should SetActive lead to a call of SetTimeline.
    const Shared<Timeline> timeline = _timeline;
    if (!timeline) {
        return;
    }
    for (const auto& activation : timeline->Activations) {
        // All stretches of one target count together, each without its end: with 0 to 2 and 4 to
        // 6, it is active at 1 and 4 but not at 2.
        const bool isActive = std::ranges::any_of(timeline->Activations, [&](const Timeline::Activation& stretch) {
            return stretch.Target == activation.Target && stretch.Start <= _time && _time < stretch.End;
        });
        Binding& binding = BindingOf(activation.Target);
        // An empty IsActivated differs from both true and false, so the first pose is applied in
        // either case.
        if (binding.Bound && std::exchange(binding.IsActivated, isActive) != isActive) {
            binding.Bound->SetActive(isActive);
        }
    }
}

void TimelinePlayer::PlayDueSounds() {
    while (IsPlaying() && _timeline && _nextSound < CountBefore(_timeline->Sounds, _time + Rounding)) {
        // The index moves on even when the sound has no clip, or the loop would not end.
        if (const Shared<AudioClip> clip = _timeline->Sounds.at(_nextSound++).Clip) {
            _speaker = GetNode()->GetOrAddComponent<AudioSource>();
            _speaker->PlayOneShot(clip, VolumeOf ? VolumeOf(*clip) : 1);
        }
    }
}

void TimelinePlayer::SendDueSignals() {
    const double time = _time;
    // A subscriber that moves the time leaves the rest to the next step, so that one which rewinds cannot loop here.
    while (IsPlaying() && _timeline && _time == time &&
           _nextSignal < CountBefore(_timeline->Signals, time + Rounding)) {
        // Copied and counted before the send, since a subscriber may replace the timeline or set
        // the index back through SetTime.
        const Timeline::Signal signal = _timeline->Signals.at(_nextSignal++);
        _onSignal.Send(signal);
    }
}

// The reference holds only until the next call, which may grow the vector. A failed lookup is
// remembered too: a node added later is not found until Bind names it or the root changes.
TimelinePlayer::Binding& TimelinePlayer::BindingOf(std::string_view target) {
    if (const auto known = std::ranges::find(_bindings, target, &Binding::Target); known != _bindings.end()) {
        return *known;
    }
    const Ref<Node> root = _root ? _root : GetNode();
    return _bindings.emplace_back(Binding{std::string(target), target.empty() ? root : root->FindDescendant(target)});
}

} // namespace Quor
