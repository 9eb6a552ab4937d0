/*
 * Defines the driver's commands, each a constant that joins a word to a function of the arguments
 * and the reply. Commands that wait or give input run the game's frames themselves, so their
 * effect has been played out when they return. `Target` serves those that wait for a named object,
 * and `RunInput` those that inject events. Wrong arguments and waits that run out are reported by
 * throwing.
 */
#include "base/files.h"
#include "base/text.h"
#include "engine/async/scheduler.h"
#include "engine/audio/audio_source.h"
#include "engine/input/input.h"
#include "engine/loop/loop.h"
#include "engine/loop/time.h"
#include "engine/render/frame.h"
#include "engine/scene/fields.h"
#include "engine/scene/lookup.h"
#include "engine/scene/scenes.h"
#include "engine/ui/inspection.h"
#include "programs/driver/driver.h"
#include "sound/sound_manager.h"

#include <fmt/core.h>

#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
#else
#include <malloc.h>
#endif

namespace Quor::Driver {
namespace {

using Inspection::VisibleObject;

constexpr double DefaultPatience = 20;

/// A tap waits until its target has moved less than this in a frame, as a player would.
constexpr float SettledPixels = 2;

/// The arguments "NAME [SECS]".
struct Target {
    explicit Target(const std::string& arguments) {
        // "Play 5" waits up to 5 seconds for "Play", and "Play" alone up to 20. A name cannot hold
        // a space, as its second word would be read as the seconds.
        const auto words = Split(arguments, ' ', EmptyPieces::Remove);
        if (words.empty() || words.size() > 2) {
            throw std::invalid_argument("expected NAME [SECS]");
        }
        Name = words[0];
        Patience = words.size() > 1 ? ParseDouble(words[1]) : DefaultPatience;
    }

    template <class Condition>
    void RunUntil(std::string_view wanted, Condition condition) const {
        // The condition is tested before any frame runs, so one that already holds costs no time.
        // It is also tested before the deadline, so a patience of 0 still allows one look.
        for (const double deadline = Time::Realtime() + Patience; !condition(Inspection::Find(Name));) {
            if (Time::Realtime() >= deadline) {
                throw std::runtime_error(fmt::format("{} was not {} within {} s", Name, wanted, Patience));
            }
            Loop::RunFrames();
        }
    }

    std::string Name;
    double Patience;
};

Vector2 ParsePoint(const std::string& arguments) {
    const std::vector<float> numbers = ParseNumbers(arguments);
    if (numbers.size() != 2) {
        throw std::invalid_argument("expected X Y");
    }
    return {numbers[0], numbers[1]};
}

void RunInput() {
    // Runs at least one frame, even if nothing is pending, and goes on until the queue is empty,
    // as one frame need not take all events.
    do {
        Loop::RunFrames();
    } while (Input::HasPendingEvents());
}

void Describe(const VisibleObject& object, Reply& reply) {
    const Rect& area = object.Area;
    reply.Add("path", object.Path)
        .Add("rect", std::vector{area.x, area.y, area.width, area.height})
        .Add("text", object.Text)
        .Add("tappable", object.TapPoint.has_value());
}

std::size_t HeapBytesInUse() {
#if __has_feature(address_sanitizer)
    return __sanitizer_get_current_allocated_bytes();
#else
    const struct mallinfo2 heap = mallinfo2();
    // Adds the blocks in the allocator's arenas to the large ones mapped on their own, which glibc
    // counts apart. The address sanitizer replaces the allocator, so it is asked instead in such a
    // build.
    return heap.uordblks + heap.hblkhd;
#endif
}

// Where `press` or `move` last put the pointer, because `release` is given no place of its own.
// `tap` and `wheel` leave it as it is.
Vector2 finger;

const Command Tree("tree", [](const std::string&, Reply& reply) {
    std::vector<Reply> objects;
    for (const VisibleObject& object : Inspection::VisibleObjects()) {
        Describe(object, objects.emplace_back());
    }
    reply.Add("objects", objects);
});

const Command WaitFor("wait", [](const std::string& arguments, Reply& reply) {
    const Target target(arguments);
    target.RunUntil("visible", [](const auto& found) { return found.has_value(); });
    // No frame has run since the condition held, so the object is still there to be found.
    Describe(*Inspection::Find(target.Name), reply);
});

const Command Gone("gone", [](const std::string& arguments, Reply&) {
    Target(arguments).RunUntil("gone", [](const auto& found) { return !found; });
});

const Command Tap("tap", [](const std::string& arguments, Reply&) {
    std::optional<Vector2> point;
    Target(arguments).RunUntil("tappable", [&](const auto& found) {
        // Two looks in a row have to find a point, so at least one frame passes before a tap. If
        // the target is at x 100, then 103, then 104, the first step of 3 is too long and the
        // second of 1 lets the tap through. A target that vanishes in between starts the
        // comparison afresh.
        const auto previous = std::exchange(point, found ? found->TapPoint : std::nullopt);
        return point && previous && Distance(*point, *previous) < SettledPixels;
    });
    // `RunUntil` returns only once the condition held and throws otherwise, so there is a point
    // here.
    Input::InjectPointerDown(*point);
    Input::InjectPointerUp(*point);
    RunInput();
});

const Command Press("press", [](const std::string& arguments, Reply&) {
    Input::InjectPointerDown(finger = ParsePoint(arguments));
    RunInput();
});

const Command Move("move", [](const std::string& arguments, Reply&) {
    Input::InjectPointerMove(finger = ParsePoint(arguments));
    RunInput();
});

const Command Release("release", [](const std::string&, Reply&) {
    Input::InjectPointerUp(finger);
    RunInput();
});

const Command Wheel("wheel", [](const std::string& arguments, Reply&) {
    const std::vector<float> numbers = ParseNumbers(arguments);
    if (numbers.size() != 3) {
        throw std::invalid_argument("expected X Y NOTCHES");
    }
    // The wheel event carries no place, so the pointer is moved first to what is to be scrolled.
    Input::InjectPointerMove({numbers[0], numbers[1]});
    Input::InjectWheel({0, numbers[2]});
    RunInput();
});

const Command PressKey("key", [](const std::string& name, Reply&) {
    const auto key = ParseEnum<Key>(name);
    if (!key) {
        throw std::invalid_argument("unknown key: " + name);
    }
    Input::InjectKey(*key);
    RunInput();
});

const Command Type("type", [](const std::string& text, Reply&) {
    Input::InjectText(text);
    RunInput();
});

const Command Frames("frames", [](const std::string& count, Reply&) { Loop::RunFrames(ParseInt(count)); });

const Command Scene("scene", [](const std::string&, Reply& reply) {
    std::vector<std::string> names;
    for (const Ref<Node>& scene : Scenes::Loaded()) {
        names.push_back(scene->Name);
    }
    reply.Add("scene", Scenes::Active()->Name).Add("loaded", names).Add("quit", Loop::IsQuitRequested());
});

const Command Errors("errors", [](const std::string&, Reply& reply) { reply.Add("errors", TakeErrors()); });

const Command Shot("shot", [](const std::string& file, Reply& reply) {
    Files::Write(file, CaptureFrame().EncodePng());
    reply.Add("draw_calls", LastFrameStatistics().drawCalls);
});

const Command Sounds("sounds", [](const std::string&, Reply& reply) {
    std::vector<std::string> groups;
    for (const Ref<AudioSource>& source : FindComponents<AudioSource>()) {
        // Muted sources are left out though they play on. A group is named once for each source
        // that plays in it, so it can appear more than once.
        if (source->IsPlaying() && !source->IsMuted()) {
            groups.emplace_back(EnumName(source->Group()));
        }
    }
    reply.Add("playing", groups)
        .Add("music", SoundManager::IsLive() ? SoundManager::Instance()->BGM()->CurrentBGMName : "");
});

// These are totals at this moment, not changes. To see whether something grows, compare two
// answers; the difference of their seconds is the time between them.
const Command Counts("counts", [](const std::string&, Reply& reply) {
    reply.Add("objects", Object::LiveCount())
        .Add("subscriptions", Subscription::LiveCount())
        .Add("tasks", Scheduler::LiveTaskCount())
        .Add("heap", HeapBytesInUse())
        .Add("seconds", Time::Realtime());
});

} // namespace
} // namespace Quor::Driver
