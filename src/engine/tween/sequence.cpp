/*
 * Plays tweens on a common timeline. The sequence is itself a tween: its progress becomes a time,
 * and the tweens it holds are sought to that time less their own start. `Sequence` adds entries
 * and lengthens `PassSeconds`; the loop then advances the sequence, which alone drives what it
 * holds.
 */
#include "engine/tween/tween_state.h"

#include <algorithm>

namespace Quor {
namespace {

using Detail::TweenState;

/// Seeks the tweens it holds to its own time.
class SequenceState final : public TweenState {
public:
    // Progress stands for time here, so the default ease would bend the pace of everything held.
    explicit SequenceState(Owner owner) : TweenState(owner) { Easing = Ease::Linear; }

    void Add(double start, std::shared_ptr<TweenState> tween) {
        if (!tween || !tween->IsActive() || tween->IsInSequence || tween.get() == this) {
            return;
        }
        tween->IsInSequence = true;
        // An endless tween would never report its end to `RunOn`, so it plays once in here.
        tween->Loops = std::max(tween->Loops, 1);
        PassSeconds = std::max(PassSeconds, start + tween->TotalSeconds());
        _entries.insert(std::ranges::upper_bound(_entries, start, {}, &Entry::Start), {start, std::move(tween)});
    }

    /// Where `Join` puts its tween.
    double LastAppendedAt = 0;

private:
    struct Entry {
        double Start = 0;
        std::shared_ptr<TweenState> Held;
        bool IsFinished = false;

        bool CanRun() const { return Held->IsActive() && !Held->HasLostTarget(); }
    };

    void Show(float progress) override {
        const double time = PassSeconds * progress;
        if (time < _time) {
            RunBack(time);
        } else {
            RunOn(time);
        }
    }

    // Running to the end first completes what the frame skipped. After a restart `to` is 0, which
    // runs back and readies the entries for the next pass.
    void Turn(float from, float to) override {
        Show(from);
        Show(to);
    }

    void OnEnded() override {
        for (std::size_t i = 0; i < _entries.size(); ++i) {
            _entries[i].Held->Kill();
        }
    }

    /// By index, since a callback may add to the sequence.
    void RunOn(double time) {
        _time = time;
        // A callback may kill or pause the sequence. After a pause the remaining entries catch up,
        // since they are sought by absolute time.
        for (std::size_t i = 0; i < _entries.size() && IsActive() && !IsPaused; ++i) {
            const Entry entry = _entries[i];
            if (!entry.IsFinished && entry.CanRun() && entry.Held->Seek(time - entry.Start)) {
                _entries[i].IsFinished = true;
                entry.Held->Call(entry.Held->OnComplete);
            }
        }
    }

    /// The latest first, so that of two tweens of one value the earlier has the last word.
    void RunBack(double time) {
        for (std::size_t i = _entries.size(); i-- > 0;) {
            Entry& entry = _entries[i];
            // Picks the entries that overlap the stretch run back. From 5 to 3, one that spans 1
            // to 2 stays as it is, while one that spans 4 to 6 returns to its start.
            if (entry.CanRun() && entry.Start <= _time && entry.Start + entry.Held->TotalSeconds() >= time) {
                entry.IsFinished = false;
                entry.Held->Rewind(time - entry.Start);
            }
        }
        _time = time;
    }

    std::vector<Entry> _entries;
    double _time = 0;
};

/// Null once nothing can be added any more.
SequenceState* Open(const std::shared_ptr<TweenState>& state) {
    return state && state->IsActive() ? static_cast<SequenceState*>(state.get()) : nullptr;
}

} // namespace

// It runs from here on, so fill it before the loop next advances it: with no length it completes
// at once, and later additions are ignored.
Sequence::Sequence(Owner owner) : Tween(std::make_shared<SequenceState>(owner)) {
    Detail::RunTween(_state);
}

Sequence Sequence::Append(const Tween& tween) const {
    return AppendInterval(0).Join(tween);
}

Sequence Sequence::Join(const Tween& tween) const {
    if (SequenceState* sequence = Open(_state)) {
        sequence->Add(sequence->LastAppendedAt, tween._state);
    }
    return *this;
}

// A `Join` after this starts with the interval, an `Append` after it. With 2 s so far and an
// interval of 1, that is at 2 and at 3. Negative seconds count as 0.
Sequence Sequence::AppendInterval(float seconds) const {
    if (SequenceState* sequence = Open(_state)) {
        sequence->LastAppendedAt = sequence->PassSeconds;
        sequence->PassSeconds += std::max(seconds, 0.0F);
    }
    return *this;
}

Sequence Sequence::AppendCallback(std::function<void()> action) const {
    // Once the sequence is over no tween is made, as it would run by itself and call `action`
    // anyway.
    return Open(_state) ? Append(Tweens::After(_state->OwnedBy, 0, std::move(action))) : *this;
}

} // namespace Quor
