#include "app/network/network_model_base.h"
#include "base/date_time.h"
#include "base/text.h"
#include "engine/input/input.h"
#include "engine/loop/loop.h"
#include "engine/loop/random.h"
#include "engine/loop/time.h"
#include "engine/render/screen.h"
#include "engine/scene/scenes.h"
#include "engine/ui/inspection.h"
#include "programs/driver/driver.h"
#include "tests/simulator/weather.h"
#include "tests/simulator/witness.h"

#include <fmt/core.h>

#include <algorithm>
#include <map>

namespace Quor {
namespace {

using Inspection::VisibleObject;

/// Mostly too short for anything to finish, so that a touch lands in the middle of animations and requests, or beside
/// another.
constexpr int Pauses[] = {0, 1, 1, 2, 3, 5, 10, 10, 20, 20, 45, 90};
constexpr float Hour = 3600;
/// Of a device that unfolds, or a window.
constexpr std::string_view Sizes[] = {"540 960", "540 1170", "768 1024"};
/// Another zone's hour, a wrong day or month, and an empty battery, which begins in 1970.
constexpr std::int64_t ClockSteps[] = {-3600, 3600, -86'400, 86'400, -40 * 86'400, 40 * 86'400, -4'000'000'000};
constexpr double LongestPause = 20;
/// While the end of a battle waits for an answer.
constexpr double LongestPauseInPlay = 60;
constexpr int FatalCodes[] = {10, 107, 9000};
constexpr std::string_view WebPage = "/web_view/";
constexpr std::string_view MissingText = "NotCorrectKey(";
constexpr std::string_view Typed[] = {"abcDEF123", "<b>", "日本語"};

/// Draws what happens next as commands of the driver, so that a list of them is the same storm again.
class Storm {
    template <class List>
    auto Pick(const List& list) {
        return list[_chance.Range(0, static_cast<int>(std::size(list)))];
    }

public:
    /// A calm one is an impatient player in fair weather. He touches nothing that is called like the `avoided`.
    Storm(std::uint64_t seed, bool isCalm, std::vector<std::string> avoided)
        : _chance(seed), _isCalm(isCalm), _avoided(std::move(avoided)) {}

    std::vector<std::string> Next() {
        std::vector<std::string> commands;
        for (bool isChanging = !_isCalm && (std::exchange(_isFirst, false) || Happens(0.04F)); isChanging;
             isChanging = Happens(0.3F)) {
            commands.push_back(DrawWeather());
        }
        if (std::string touch = DrawTouch(); !touch.empty()) {
            commands.push_back(std::move(touch));
        }
        commands.push_back(fmt::format("frames {}", Pick(Pauses)));
        return commands;
    }

private:
    bool Happens(float probability) { return _chance.Value() < probability; }

    std::string DrawWeather() {
        switch (_chance.Range(0, 15)) {
        case 0:
            return "late 0";
        case 1:
            return "late 0.05 0.5";
        case 2:
        case 3:
            return "late 0.5 3";
        case 4:
            return "late 1 12";
        case 5:
            return "lose request 1" + DrawAim();
        case 6:
            return "lose reply 1" + DrawAim();
        case 7:
        case 8:
            return fmt::format("refuse {} 1", DrawCode()) + DrawAim();
        case 9:
            return fmt::format("refuse {} {}", Pick(FatalCodes), _chance.Range(2, 5));
        case 10:
            return Happens(0.5F) ? "disk free" : Happens(0.7F) ? "disk full" : "disk full everywhere";
        case 11:
            return fmt::format("resize {}", Pick(Sizes));
        case 12:
            return Happens(0.3F) ? "account elsewhere" : "account here";
        case 13:
            return fmt::format("clock {}{}", Pick(ClockSteps), Happens(0.5F) ? " device" : "");
        default:
            return fmt::format("sleep {}", Happens(0.1F) ? SecondsUntilNextMonth() : _chance.Range(60.0F, 12 * Hour));
        }
    }

    /// Most requests only read, and would leave few mishaps for the others.
    std::string DrawAim() { return Happens(0.6F) ? " deed" : ""; }

    int DrawCode() {
        const auto rows = NetworkModelBase::GetApiErrorResponce();
        return rows.empty() ? Pick(FatalCodes) : Pick(rows).ErrorCode; // The title may be loading the tables anew.
    }

    /// To the second after the month's end.
    static float SecondsUntilNextMonth() {
        const DateTime now = DateTime::Now();
        const DateTime next = DateTime(now.Year(), now.Month(), 1).AddMonths(1).AddSeconds(1);
        return static_cast<float>((next - now).TotalSeconds());
    }

    std::string DrawTouch() {
        if (!_latest.empty() && Happens(0.15F)) {
            return _latest;
        }
        if (Happens(0.03F) && !IsAvoidedInReach()) {
            return fmt::format("swipe {} {} {} {}", DrawX(), DrawY(), DrawX(), DrawY());
        }
        if (Happens(0.01F)) {
            return fmt::format("type {}", Pick(Typed));
        }
        const std::string button = ChooseButton();
        const bool isDialog = Contains(button, "_dialog/");
        if (Happens(isDialog ? 0.1F : 0.005F)) { // Where nothing is open, it ends the game.
            return "key back";
        }
        if (button.ends_with("touchSurface")) {
            if (Happens(0.1F)) { // Few battles would end otherwise.
                return Happens(0.2F) ? "fall" : "leave";
            }
            return fmt::format("fight {} 0.3", _chance.Range(1, 20));
        }
        if (!button.empty()) {
            _latest = Happens(0.1F) ? fmt::format("hold {} {}", button, _chance.Range(30, 240)) : "poke " + button;
        }
        return _latest;
    }

    /// A page's links count as one button, however they are called.
    static std::string NameOf(const std::string& path) {
        return Contains(path, WebPage) ? std::string(WebPage) : path.substr(path.rfind('/') + 1);
    }

    bool IsAvoided(const VisibleObject& object) const {
        const std::string name = NameOf(object.Path);
        return std::ranges::any_of(_avoided, [&](const std::string& part) { return Contains(name, part); });
    }

    /// A swipe that stays on one button taps it.
    bool IsAvoidedInReach() const {
        return std::ranges::any_of(Inspection::VisibleObjects(), [this](const VisibleObject& object) {
            return object.TapPoint && IsAvoided(object);
        });
    }

    int DrawX() { return _chance.Range(0, Screen::Size().x); }
    int DrawY() { return _chance.Range(0, Screen::Size().y); }

    /// What he has seldom pressed draws him most, and a grid of icons no more than the one button beside it.
    std::string ChooseButton() {
        std::map<std::string, std::vector<std::string>> alike;
        for (const VisibleObject& object : Inspection::VisibleObjects()) {
            if (Contains(object.Text, MissingText)) {
                Witness::Report(fmt::format("{} lacks its text: {}", object.Path, object.Text));
            }
            if (object.TapPoint && !IsAvoided(object)) {
                alike[NameOf(object.Path)].push_back(object.Path);
            }
        }
        ExpectButtons(!alike.empty());
        float sum = 0;
        for (const auto& [name, paths] : alike) {
            sum += AppealOf(name);
        }
        float draw = _chance.Value() * sum;
        for (const auto& [name, paths] : alike) {
            draw -= AppealOf(name);
            if (draw <= 0) {
                ++_presses[name];
                return Pick(paths);
            }
        }
        return {};
    }

    /// Nothing can be touched during a change of scene or a request, but neither lasts.
    void ExpectButtons(bool areThere) {
        constexpr double LongestTouch = 5; // What takes longer is the device's sleep.
        const double now = Time::Realtime();
        const bool isExcused = areThere || Weather::LastAnswerAt() > now;
        _idleSeconds = isExcused ? 0 : _idleSeconds + std::min(now - _latestLook, LongestTouch);
        _latestLook = now;
        const std::string& scene = Scenes::Active()->Name;
        if (_idleSeconds > (scene == "Title" ? LongestPause : LongestPauseInPlay)) {
            Witness::Report(fmt::format("nothing can be touched on {}", scene));
        }
    }

    float AppealOf(const std::string& name) const {
        const auto found = _presses.find(name);
        return 1.0F / static_cast<float>(1 + (found != _presses.end() ? found->second : 0));
    }

    RandomGenerator _chance;
    bool _isCalm = false;
    std::vector<std::string> _avoided;
    bool _isFirst = true;
    double _latestLook = Time::Realtime();
    double _idleSeconds = 0;
    std::map<std::string, int> _presses;
    std::string _latest;
};

Vector2 PointOf(std::string_view name) {
    const auto found = Inspection::Find(name);
    if (!found || !found->TapPoint) {
        throw std::runtime_error(std::string(name) + " cannot be tapped now");
    }
    return *found->TapPoint;
}

/// "storm SEED SECONDS [calm] [AVOIDED]..." plays impatiently, up to the first fault. It tells each command that it
/// drew.
const Driver::Command StormCommand("storm", [](const std::string& arguments, Driver::Reply& reply) {
    const auto words = Split(arguments, ' ');
    const bool isCalm = words.size() > 2 && words[2] == "calm";
    Storm storm(std::strtoull(words.at(0).c_str(), nullptr, 10), isCalm,
                {words.begin() + (isCalm ? 3 : 2), words.end()});
    std::vector<std::string> commands;
    std::vector<std::string> faults;
    const double end = Time::UnscaledNow() + ParseDouble(words.at(1));
    const double beginning = Time::UnscaledNow();
    while (Time::UnscaledNow() < end && faults.empty() && !Loop::IsQuitRequested()) {
        for (std::string& command : storm.Next()) {
            Driver::Execute(command);
            commands.push_back(std::move(command));
        }
        faults = Witness::TakeFaults();
    }
    reply.Add("commands", commands)
        .Add("faults", faults)
        .Add("seconds", Time::UnscaledNow() - beginning)
        .Add("quit", Loop::IsQuitRequested());
});

/// "poke NAME" taps it as it is, where `tap` waits for it to come to rest.
const Driver::Command Poke("poke", [](const std::string& name, Driver::Reply&) {
    const Vector2 point = PointOf(name);
    Input::InjectPointerDown(point);
    Input::InjectPointerUp(point);
});

const Driver::Command Hold("hold", [](const std::string& arguments, Driver::Reply&) {
    const auto words = Split(arguments, ' ');
    const Vector2 point = PointOf(words.at(0));
    Input::InjectPointerDown(point);
    Loop::RunFrames(ParseInt(words.at(1)));
    Input::InjectPointerUp(point);
});

const Driver::Command Swipe("swipe", [](const std::string& arguments, Driver::Reply&) {
    constexpr int Steps = 6;
    const std::vector<float> numbers = ParseNumbers(arguments);
    const Vector2 from{numbers.at(0), numbers.at(1)};
    const Vector2 to{numbers.at(2), numbers.at(3)};
    Input::InjectPointerDown(from);
    for (int step = 1; step <= Steps; ++step) {
        Loop::RunFrames();
        Input::InjectPointerMove(from + (to - from) * (static_cast<float>(step) / Steps));
    }
    Input::InjectPointerUp(to);
});

} // namespace
} // namespace Quor
