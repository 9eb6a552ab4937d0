/*
 * Looks at the game once a frame and collects faults that a player would notice, such as dialogs
 * nobody asked for or errors with no request behind them. `Watch` counts touches and scene
 * changes, takes the answered requests from the weather, and then compares the dialogs on screen
 * with those of the frame before. Failed requests wait in `failures` until an error dialog
 * accounts for them. Findings go through `Report`, which drops the forgiven ones, and `TakeFaults`
 * hands them out together with unexplained logged errors. Nothing is judged before the `watch`
 * command.
 */
#include "tests/simulator/witness.h"

#include "app/dialogs/common_dialog_view.h"
#include "app/game_manager.h"
#include "app/network/network_model_base.h"
#include "base/text.h"
#include "engine/input/input.h"
#include "engine/loop/loop.h"
#include "engine/scene/lookup.h"
#include "engine/scene/scenes.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/inspection.h"
#include "engine/ui/layout/rect_transform.h"
#include "engine/ui/pointer.h"
#include "programs/driver/driver.h"
#include "protocol/battle_outcome.h"
#include "protocol/wire/result_code.h"
#include "rules/text/text_manager.h"
#include "tests/simulator/weather.h"
#include "tests/simulator/wins.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <limits>

namespace Quor::Witness {
namespace {

using Code = Server::AppResultCode;
using ReactionType = NetworkModelBase::ReactionType;

constexpr std::string_view TitleScene = "Title";
constexpr std::string_view NewsDialog = "news_web_view_dialog";
/// It belongs to the dialog that gives them.
constexpr std::string_view RewardsDialog = "mail_detail_get_dialog";
/// The settings lead to the title for it.
constexpr std::string_view DeletionDialog = "setting_account_delete_confirm_dialog";
// This and the next are names of nodes that a tap can hit. They are compared with `touchedName`.
constexpr std::string_view Backdrop = "modalTrigger";
constexpr std::string_view Refusal = "negativeButton";

/// Before that, a tap on the backdrop is the second half of the one that opened the dialog.
constexpr double ReadingSeconds = 0.29;

/// What the server may answer by itself to a client that does everything right, as to a transfer code that is wrong.
constexpr int HonestRefusals[] = {Code::InvalidMasterDataVersionHash, Code::TakeOverAuthenticationError};

bool isWatching = false;
std::vector<std::string> faults;
// Compared when a fault is reported, so a later "forgive" does not remove what has already been
// collected.
std::vector<std::string> forgiven;

struct OpenDialog {
    Ref<CustomDialogView> View;
    double OpenedAt = 0;
    int TouchesBefore = 0;
};

/// An error that the player is looking at.
struct ShownError {
    Ref<CustomDialogView> View;
    std::string Title;
    // If so, the dialogs below may close with it. Otherwise they have to survive it.
    bool LeavesScreen = false;
    /// What it must not close.
    std::vector<OpenDialog> Below;
};

int touches = 0;
// What the latest touch hit, and empty after the back key. It is set at the end of `Watch`, so the
// dialogs are judged by a touch from an earlier frame.
std::string touchedName;
Ref<Node> openScene;
// As long as this equals `touches`, the player has done nothing in the open scene, and whatever
// opens there opens by itself.
int touchesBeforeScene = 0;
std::vector<OpenDialog> openDialogs;
// Failed requests of which the player has not been told yet.
std::vector<Weather::Exchange> failures;
std::optional<ShownError> shownError;
/// When the last error that led elsewhere was answered.
double leftAt = -1;
// Infinite until the news have been opened, so that `HasReadNewsBefore` says no until then.
double newsReadAt = std::numeric_limits<double>::infinity();
double sceneOpenedAt = 0;

// A dialog that is playing its closing animation no longer counts as open, nor does one whose view
// is gone.
bool IsOpen(const OpenDialog& dialog) {
    return dialog.View &&
           (dialog.View->State() == DialogState::Open || dialog.View->State() == DialogState::OpenAnimation);
}

std::string NameOf(const OpenDialog& dialog) {
    return dialog.View ? dialog.View->GetNode()->Name : "a dialog";
}

std::string TextIn(const Ref<CustomDialogView>& view, std::string_view name) {
    return view->GetNode()->FindDescendant(name)->GetComponent<Text>()->PlainText();
}

bool Says(const Ref<CustomDialogView>& view, const char* key) {
    // The type is asked first, because `TextIn` needs a node of that name with a text in it, which
    // other dialogs need not have.
    return view.As<CommonDialogView>() && TextIn(view, "scrollMessage") == TextManager::Get(key);
}

/// The question after a battle whose outcome the server did not tell.
bool AsksAboutOutcome(const Ref<CustomDialogView>& view) {
    return Says(view, "battle_outcome_missing_text");
}

bool TellsOutcome(const Ref<CustomDialogView>& view) {
    const auto isWinText = [text = TextManager::Get("battle_outcome_win_text")](const auto& object) {
        return object.Text == text;
    };
    return view->GetNode()->Name == "result_dialog" || std::ranges::any_of(Inspection::VisibleObjects(), isWinText);
}

/// A tip says so itself when its first picture is missing.
bool TellsOfLostPicture(const Ref<CustomDialogView>& view) {
    return Weather::MayHaveSpoilt("/tips/") && Says(view, "network_error_dialog_message_text");
}

/// Empty unless the dialog reports that a request has failed.
std::string ErrorTitleOf(const Ref<CustomDialogView>& view) {
    if (!view.As<CommonDialogView>()) {
        return {};
    }
    const std::string message = TextIn(view, "scrollMessage");
    const auto isMessage = [&](const std::string& key) { return TextManager::Get(key) == message; };
    // A report is recognised by its wording: the shown message is compared with the current text
    // of each row in the error table and of two general messages.
    const auto rows = NetworkModelBase::GetApiErrorResponce();
    const bool isReport = isMessage("timeout_dialog_message_text") ||
                          isMessage("unknown_error_code_dialog_message_text") ||
                          std::ranges::any_of(rows, isMessage, &NetworkModelBase::ErrorResponce::DialogueMainText);
    return isReport ? TextIn(view, "errorTitleText") : std::string();
}

bool LeavesScreen(int code) {
    const auto rows = NetworkModelBase::GetApiErrorResponce();
    const auto row = std::ranges::find(rows, code, &NetworkModelBase::ErrorResponce::ErrorCode);
    // A code without a row counts as leaving the screen, as does a row whose first button does
    // more than close the dialog.
    return row == rows.end() || row->Button1Process != ReactionType::None;
}

void JudgeExchanges() {
    for (Weather::Exchange& exchange : Weather::TakeAnswered()) {
        // Judged even when the request succeeded, as asking twice is a fault in itself.
        if (exchange.IsRepeated) {
            Report(fmt::format("{} was asked again before it had answered", exchange.Path));
        }
        if (exchange.ResultCode == Code::Success) {
            continue;
        }
        // Staged failures are the weather's, and a few codes are honest answers. Any other refusal
        // means that the game has sent something wrong.
        if (!exchange.IsStaged && std::ranges::count(HonestRefusals, exchange.ResultCode) == 0) {
            Report(fmt::format("the server itself refused {} with {}", exchange.Path, exchange.ResultCode));
        }
        failures.push_back(std::move(exchange));
    }
}

/// Each error has to be the first that the player hears of a request which the open screen has sent.
void JudgeError(const Ref<CustomDialogView>& view, const std::string& title, std::vector<OpenDialog> below) {
    const auto isOwn = [](const Weather::Exchange& failure) {
        // Failures from before the last error that led elsewhere are no longer news to the player,
        // even if the scene is the same.
        return failure.Scene == Scenes::Active() && failure.SentAt >= leftAt;
    };
    const auto cause = std::ranges::find_if(failures, isOwn);
    if (cause == failures.end()) {
        const std::string asked = failures.empty() ? "nothing" : failures.back().Path;
        Report(fmt::format("\"{}\" shows on {}, which did not ask ({} failed)", title, Scenes::Active()->Name, asked));
        failures.clear();
        // Without a known cause nothing can be said about what may close with it, so it is treated
        // as leaving the screen and `JudgeEndOfError` does not look below it.
        shownError = {.View = view, .Title = title, .LeavesScreen = true};
        return;
    }
    // Copied, since the next step erases the element that `cause` points to. One dialog accounts
    // for all failures with the same path and code, as when several copies of a request fail
    // together.
    const Weather::Exchange known = *cause;
    std::erase_if(failures,
                  [&](const auto& other) { return other.Path == known.Path && other.ResultCode == known.ResultCode; });
    shownError = {view, title, LeavesScreen(known.ResultCode), std::move(below)};
}

void JudgeEndOfError() {
    if (!shownError || (shownError->View && IsOpen({shownError->View}))) {
        return;
    }
    if (shownError->LeavesScreen) {
        // From here on, only requests sent later can justify an error.
        leftAt = Time::Realtime();
    } else {
        for (const OpenDialog& dialog : shownError->Below) {
            if (!IsOpen(dialog)) {
                Report(fmt::format("\"{}\" closed {}", shownError->Title, NameOf(dialog)));
            }
        }
    }
    shownError.reset();
}

void JudgeOpening(const Ref<CustomDialogView>& view) {
    if (TellsOutcome(view)) {
        // The outcome has been told, so the won battle is settled and no longer has to be watched.
        Wins::Forget();
    }
    const auto isLastWord = [](const Weather::Exchange& failure) {
        return Contains(failure.Path, "/battle/") && !MayEndLater(failure.ResultCode);
    };
    // After a final refusal the server will not change its answer, so offering to ask it once more
    // would lead nowhere.
    if (AsksAboutOutcome(view) && std::ranges::any_of(failures, isLastWord)) {
        Report("the server has refused a battle's end for good, and is asked again");
    }
    std::vector<OpenDialog> below = openDialogs;
    std::erase_if(below, [](const OpenDialog& dialog) { return !IsOpen(dialog); });
    if (const std::string title = ErrorTitleOf(view); !title.empty()) {
        JudgeError(view, title, openDialogs);
        return;
    }
    if (view->GetNode()->Name == DeletionDialog) {
        return;
    }
    if (Scenes::Active()->Name == TitleScene && touchesBeforeScene == touches) {
        Report(fmt::format("{} opens on the title, which did not ask", view->GetNode()->Name));
    }
    // Without a touch since the scene opened, a second dialog has come on top of another by
    // itself. Rewards and tips with a lost picture are excepted.
    if (!below.empty() && touchesBeforeScene == touches && view->GetNode()->Name != RewardsDialog &&
        !TellsOfLostPicture(view)) {
        std::vector<std::string> names;
        std::ranges::transform(below, std::back_inserter(names), NameOf);
        Report(fmt::format("{} greets over {}", view->GetNode()->Name, fmt::join(names, ", ")));
    }
}

void JudgeDialogs() {
    // Closings come first, judged on the list from the last frame. Dialogs that vanish with their
    // scene or whose view is destroyed are left out, as the player did not close them.
    for (const OpenDialog& dialog : openDialogs) {
        const double seconds = Time::Realtime() - dialog.OpenedAt;
        const bool isClosed = !IsOpen(dialog) && dialog.View && !GameManager::IsChangingScene();
        // A dialog gone after 0.20 s through its backdrop is reported, and one gone after 0.35 s
        // is not.
        if (isClosed && seconds < ReadingSeconds && touchedName == Backdrop) {
            Report(fmt::format("{} was waved away after {:.2f} s", NameOf(dialog), seconds));
        }
        const bool isPutOff = AsksAboutOutcome(dialog.View) && touchedName == Refusal;
        // Declining the question or closing the message about a lost outcome also settles the
        // battle, so `Wins` must not complain about it later.
        if (isClosed && (isPutOff || Says(dialog.View, "battle_outcome_lost_text"))) {
            Wins::Forget();
        }
    }
    for (const Ref<CustomDialogView>& view : FindComponents<CustomDialogView>()) {
        const OpenDialog found{view, Time::Realtime(), touches};
        if (IsOpen(found) && std::ranges::find(openDialogs, view, &OpenDialog::View) == openDialogs.end()) {
            // Called before the dialog joins the list, so that the list holds only what was there
            // before it.
            JudgeOpening(view);
            newsReadAt = view->GetNode()->Name == NewsDialog ? found.OpenedAt : newsReadAt;
            openDialogs.push_back(found);
        }
    }
    std::erase_if(openDialogs, [](const OpenDialog& dialog) { return !IsOpen(dialog); });
}

/// What a dialog holds must not push its buttons out of it.
void JudgeFooters() {
    constexpr float Rounding = 1;
    const auto bottomOf = [](const Ref<Node>& node) {
        return node->GetComponent<RectTransform>()->ScreenRect().Min().y;
    };
    for (const OpenDialog& dialog : openDialogs) {
        const Ref<Node> frame = dialog.View->GetNode()->FindDescendant("dialogRect");
        const Ref<Node> footer = dialog.View->GetNode()->FindDescendant("footer");
        // The y axis points up. With the frame's bottom at 100, a footer at 98.5 is reported, and
        // one at 99.5 passes as rounding.
        if (frame && footer && bottomOf(footer) + Rounding < bottomOf(frame)) {
            Report(fmt::format("the buttons of {} hang out of it", NameOf(dialog)));
        }
    }
}

void Watch() {
    if (!isWatching) {
        return;
    }
    const bool isTouched = Input::WasPressed() || Input::WasKeyPressed(Key::Back);
    touches += isTouched ? 1 : 0;
    if (openScene != Scenes::Active()) {
        openScene = Scenes::Active();
        sceneOpenedAt = Time::Realtime();
        // Taken after this frame's touch was counted, so the tap that led to the scene is not
        // mistaken for one made in it.
        touchesBeforeScene = touches;
    }
    // The order matters. Failures must be known before a dialog that reports them is judged, and
    // the end of an old error must set `leftAt` before a new one is looked at.
    JudgeExchanges();
    JudgeEndOfError();
    JudgeDialogs();
    if (isTouched) {
        // Comes after `JudgeDialogs`, which has just removed closed dialogs, so each view in the
        // list is still there.
        JudgeFooters();
        const Ref<Node> touched = Input::WasPressed() ? Pointer::Raycast(Input::PointerPosition()) : nullptr;
        touchedName = touched ? touched->Name : "";
    }
}

const Loop::System Watching(Loop::Phase::Audio, Watch);

const Driver::Command WatchCommand("watch", [](const std::string&, Driver::Reply&) {
    // Answers from before the watch began are thrown away, or they would be judged now.
    Weather::TakeAnswered();
    isWatching = true;
});

const Driver::Command FaultsCommand("faults", [](const std::string&, Driver::Reply& reply) {
    reply.Add("faults", TakeFaults());
});

/// "forgive TEXT" looks past every fault that holds the text, so as to find others behind it.
const Driver::Command Forgive("forgive", [](const std::string& text, Driver::Reply&) { forgiven.push_back(text); });

} // namespace

void Report(std::string fault) {
    if (std::ranges::none_of(forgiven, [&](const std::string& text) { return Contains(fault, text); })) {
        faults.push_back(std::move(fault));
    }
}

bool HasReadNewsBefore() {
    return newsReadAt < sceneOpenedAt;
}

std::vector<std::string> TakeFaults() {
    for (std::string& error : Driver::TakeErrors()) {
        if (!Weather::Explains(error)) {
            // Goes through `Report` like any other fault, so "forgive" works on logged errors too.
            Report("logged: " + error);
        }
    }
    return std::exchange(faults, {});
}

} // namespace Quor::Witness
