#include "base/text.h"
#include "engine/input/input.h"
#include "engine/loop/loop.h"
#include "engine/loop/random.h"
#include "engine/loop/time.h"
#include "engine/ui/inspection.h"
#include "programs/driver/driver.h"
#include "rules/text/text_manager.h"
#include "tests/simulator/witness.h"

#include <fmt/ranges.h>

#include <algorithm>

namespace Quor {
namespace {

using Inspection::VisibleObject;

/// What leads on from a dialog, in order of preference. Anything else is closed with the back key, which buys nothing.
constexpr std::string_view WaysOn[] = {
    // Greetings, errors and questions.
    "agreeButton",
    "positiveButton",
    "neutralButton",
    "resumeButton",
    "reviveFreeButton",
    "screenButton",
    "windowButton",
    "skipView",
    "tapButton",
    "achievementButtonCopy",
    "timeBonusButtonCopy",
    "adCloseButton",
    "storeCancelButton",
    // In a battle.
    "skill1",
    "okButton",
    "detailBackgroundButton",
    "body/skillIconView",
    "medicalIconView",
    "stopButton",
    "backButton",
    "cancelButton",
    "closeButton",
    "title/startButton",
};
constexpr std::string_view Retreat = "retreatButton";
constexpr std::string_view Home = "Row/startButton";
/// A party without a leader cannot be left.
constexpr std::string_view Party = "decideButton";
constexpr std::string_view Leader = "charaInfo1/Box/takeOffButton";
constexpr std::string_view FirstAgent = "agent8/charaIconButton";
constexpr std::string_view Battlefield = "touchSurface";
constexpr std::string_view Backdrop = "modalTrigger";
constexpr std::string_view HomeTab = "footer/homeButton";
/// Until then a battle has to be fought to its end.
constexpr std::string_view Pause = "pauseButton";
/// Holds the step at which a new player is.
constexpr std::string_view Tutorial = "/tutorial/";

constexpr int FramesPerLook = 10;
/// Home is reached when nothing has opened over it for so long.
constexpr int LooksUntilSettled = 6;
/// The way counts as lost when the same buttons have shown for so long, and any of them is tried.
constexpr int LooksUntilGuessing = 30;
constexpr double MostSeconds = 250;

enum class Goal { Home, Battle };

bool IsCalled(const VisibleObject& object, std::string_view name) {
    return object.Path.ends_with(name) &&
           (object.Path.size() == name.size() || object.Path[object.Path.size() - name.size() - 1] == '/');
}

/// Finds the way on from any screen, as somebody would who reads before he taps.
class Traveller {
public:
    /// False when the time is over first. A battle is never over: whoever comes home from one begins the next.
    bool Go(Goal goal, double seconds) {
        _goal = goal;
        for (const double end = Time::UnscaledNow() + seconds; Time::UnscaledNow() < end && !IsAskedToRestart();) {
            Look();
            if (_goal == Goal::Home && IsSettledAtHome()) {
                return true;
            }
            Step();
            Loop::RunFrames(FramesPerLook);
        }
        return false;
    }

    /// After a payment was declined, the title lets nobody pass.
    static bool IsAskedToRestart() {
        const auto message = Inspection::Find("scrollMessage");
        return message && message->Text == TextManager::Get("failed_parchase_text");
    }

    const std::vector<std::string>& Buttons() const { return _names; }

private:
    void Look() {
        _buttons = Inspection::VisibleObjects();
        _isInTutorial =
            std::ranges::any_of(_buttons, [](const VisibleObject& object) { return Contains(object.Path, Tutorial); });
        std::erase_if(_buttons, [](const VisibleObject& object) { return !object.TapPoint; });
        std::vector<std::string> names;
        std::ranges::transform(_buttons, std::back_inserter(names), &VisibleObject::Path);
        _looksAlike = names == _names ? _looksAlike + 1 : 0;
        _names = std::move(names);
    }

    const VisibleObject* Find(std::string_view name) const {
        const auto found = std::ranges::find_if(_buttons.rbegin(), _buttons.rend(),
                                                [&](const VisibleObject& button) { return IsCalled(button, name); });
        return found != _buttons.rend() ? &*found : nullptr;
    }

    bool Shows(std::string_view name) const { return Find(name) != nullptr; }
    bool IsHome() const { return Shows(Home) && !_isInTutorial; }
    bool IsSettledAtHome() const { return IsHome() && _looksAlike >= LooksUntilSettled; }

    void Step() {
        if (_goal == Goal::Battle && IsSettledAtHome()) {
            Tap(*Find(Home));
            return;
        }
        if (IsHome() || _looksAlike == 0) { // A dialog that still moves might pass the tap on.
            return;
        }
        if (_looksAlike % LooksUntilGuessing == LooksUntilGuessing - 1 && !_buttons.empty()) {
            Tap(_buttons[Random::Cosmetic().Range(0, static_cast<int>(_buttons.size()))]);
            return;
        }
        if (Shows(Battlefield) && (_goal == Goal::Battle || !Shows(Pause))) {
            Driver::Execute("fight 1 0.3");
            return;
        }
        if (const VisibleObject* retreat = Find(Retreat); retreat && _goal == Goal::Home) {
            Tap(*retreat);
            return;
        }
        if (_buttons.size() == 1) {
            Tap(_buttons.front());
            return;
        }
        if (Shows(Party) && !Shows(Leader)) {
            Tap(*Find(Shows(FirstAgent) ? FirstAgent : Party));
            return;
        }
        for (const std::string_view name : WaysOn) {
            if (const VisibleObject* button = Find(name)) {
                Tap(*button);
                return;
            }
        }
        if (const VisibleObject* tab = Find(HomeTab)) {
            Tap(*tab);
        } else if (Shows(Battlefield) || Shows(Backdrop)) {
            Input::InjectKey(Key::Back);
        }
    }

    static void Tap(const VisibleObject& button) {
        Input::InjectPointerDown(*button.TapPoint);
        Input::InjectPointerUp(*button.TapPoint);
    }

    Goal _goal = Goal::Home;
    std::vector<VisibleObject> _buttons;
    std::vector<std::string> _names;
    int _looksAlike = 0;
    bool _isInTutorial = false;
};

/// One for all commands, since somebody who is asked again goes on from what he has seen.
Traveller traveller;

/// "home [SECONDS]" reads and answers whatever shows, until the home tab has stayed uncovered for a while.
const Driver::Command GoHome("home", [](const std::string& seconds, Driver::Reply& reply) {
    const bool isHome = traveller.Go(Goal::Home, seconds.empty() ? MostSeconds : ParseDouble(seconds));
    const bool isBarred = !isHome && Traveller::IsAskedToRestart();
    reply.Add("home", isHome).Add("barred", isBarred);
    if (!isHome && !isBarred && seconds.empty()) {
        Witness::Report(fmt::format("there is no way home: {}", fmt::join(traveller.Buttons(), ", ")));
    }
});

/// "battle SECONDS" finds the way into a battle, new or interrupted, and fights there until the time is over.
const Driver::Command GoToBattle("battle", [](const std::string& seconds, Driver::Reply& reply) {
    traveller.Go(Goal::Battle, ParseDouble(seconds));
    reply.Add("barred", Traveller::IsAskedToRestart());
});

} // namespace
} // namespace Quor
