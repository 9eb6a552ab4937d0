/*
 * Stands between the game and its server and makes requests fail, come late or come back false, as
 * commands of the driver ask. The commands only set shared state; `PassOn`, installed as the line
 * for HTTP, reads it for each request. There `NextMishap` picks a failure, `Meet` carries it out
 * or delivers the request, and `Delay` decides when the reply arrives. What happened is kept in
 * `exchanges` and `struckPaths`, so that others can tell a staged failure from a real one. `Clear`
 * ends the weather but keeps that memory, since its effects may show later.
 */
#include "tests/simulator/weather.h"

#include "base/crypto.h"
#include "base/date_time.h"
#include "base/files.h"
#include "base/text.h"
#include "engine/async/background.h"
#include "engine/loop/loop.h"
#include "engine/loop/random.h"
#include "engine/scene/scenes.h"
#include "network/api.h"
#include "platform/http/address.h"
#include "platform/http/line.h"
#include "programs/driver/driver.h"
#include "protocol/wire/api_response.h"
#include "protocol/wire/envelope.h"
#include "protocol/wire/formatter.h"
#include "protocol/wire/result_code.h"
#include "tests/simulator/lies.h"
#include "tests/simulator/wins.h"

#include <algorithm>
#include <csignal>
#include <system_error>

#include <sys/resource.h>
#include <sys/time.h>

namespace Quor::Weather {
namespace {

using Kestrel::Network::ResultCode;
using Server::AppResultCode;

/// Small files still fit, such as the clock's.
constexpr rlim_t FullDiskBytes = 16;

// A lost request never reaches the server, while after a lost reply the server has done its work
// and only the game does not know. A refusal is made up here, without asking the server.
enum class Mishap { LostRequest, LostReply, Refusal };

struct Forecast {
    Mishap What = Mishap::LostRequest;
    // Read only for a `Refusal`.
    int Code = 0;
    /// It waits for a request that changes something.
    bool IsForDeed = false;
};

// In seconds. Both at zero mean that replies come without delay.
float leastDelay = 0;
float mostDelay = 0;
// Delays and lies draw from this one sequence, and both `late` and `lie` seed it anew.
RandomGenerator chance;
/// One for each of the next requests that it can befall.
std::vector<Forecast> ahead;
// The limit on files holds for the whole process, so the game and the server in it each have a
// flag, and `Deliver` switches between them. `wasDiskFull` is never reset, because a file cut
// short stays so after there is room again.
bool isDiskFull = false;
bool isServersDiskFull = false;
bool wasDiskFull = false;
/// Another device has taken the account over.
bool isAccountElsewhere = false;
/// How probably a reply is false.
float lies = 0;

/// By how many seconds the device's clock is ahead of the server's. The next start has to know it too.
constexpr const char* ClockErrorNote = "QUOR_CLOCK_ERROR";
std::int64_t clockError = [] {
    const char* note = std::getenv(ClockErrorNote);
    return note ? ParseLong(note) : 0;
}();

// Entries are added on sending, with the time of their answer already known, and stay until
// `TakeAnswered` hands them out.
std::vector<Exchange> exchanges;
double lastAnswerAt = 0;
/// Of the requests that the weather made fail.
std::vector<std::string> struckPaths;

void LimitFiles(bool isFull) {
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    // Only the soft limit changes. The hard one stays as it was, so the soft one can be raised
    // back to it without special rights.
    limit.rlim_cur = isFull ? FullDiskBytes : limit.rlim_max;
    setrlimit(RLIMIT_FSIZE, &limit);
}

bool IsCall(const Http::Request& request) {
    return request.Method == Http::Method::Post;
}

/// Not what the title asks again and again, what only reads, nor the question before each purchase.
bool IsDeed(const Http::Request& request) {
    constexpr std::string_view Others[] = {"/get_", "/app/", "/account/login", "/set_birth_date"};
    return IsCall(request) &&
           std::ranges::none_of(Others, [&](std::string_view part) { return Contains(request.Url, part); });
}

// Takes the earliest forecast that fits and leaves the others in their order. If a refusal for a
// deed stands before a lost request, a download takes the lost request and the refusal goes on
// waiting.
std::optional<Forecast> NextMishap(const Http::Request& request) {
    // This state lasts until it is lifted and uses up no forecast. The login and the other calls
    // get different codes, and calls under "/app/" still go through.
    if (isAccountElsewhere && IsCall(request) && !Contains(request.Url, "/app/")) {
        const bool isLogin = Contains(request.Url, "/account/login");
        return Forecast{Mishap::Refusal, isLogin ? AppResultCode::WrongUuid : AppResultCode::SessionError};
    }
    const auto next = std::ranges::find_if(ahead, [&](const Forecast& forecast) {
        // Only a call can be refused, since the code travels in the reply's envelope. A download
        // can merely be lost.
        return (forecast.What != Mishap::Refusal || IsCall(request)) && (!forecast.IsForDeed || IsDeed(request));
    });
    if (next == ahead.end()) {
        return std::nullopt;
    }
    // Copied first, because erasing destroys the element that `next` points to.
    const Forecast mishap = *next;
    ahead.erase(next);
    return mishap;
}

Http::Response Failure(const Http::Request& request, const char* reason) {
    return {.Url = request.Url, .Error = reason};
}

// The HTTP status is 200, as the refusal is told by the result code inside the body.
Http::Response Refuse(const Http::Request& request, int code) {
    using namespace Kestrel::Network;
    return {.Url = request.Url,
            .FinalUrl = request.Url,
            .Status = 200,
            .ContentType = Wire::JsonContentType,
            .Body =
                Wire::MakeReply(code, DateTime::Now(), R"({"error":{"message":"refused by the weather"}})", nullptr)};
}

/// The liar knows the key.
std::string FalsifyReply(const std::string& body) {
    using namespace Kestrel::Network;
    const auto head = Json::Deserialize<ResponseFormat>(body);
    // About one lie in ten garbles the envelope itself. The rest change the payload within, which
    // is opened and sealed again with the same key, code and time, so that the lie gets past
    // decryption and reaches the code that reads the data.
    const bool isAboutHead = chance.Value() < 0.1F;
    if (head.Crypt.IsNull() || isAboutHead) {
        return Falsify(body, chance);
    }
    const std::string key = Api::CurrentCryptoKey();
    const std::string payload = Wire::Decrypt(AsText(FromBase64(head.Crypt.Text())), key);
    return Wire::MakeReply(head.ResultCode, head.Time, Falsify(payload, chance), key);
}

/// A server that lies at the title lets nobody in, so there it seldom does.
float LikelihoodOfALie() {
    // With `lies` at 0.2, a reply at the title is false with a probability of 0.05.
    return Scenes::Active()->Name == "Title" ? lies / 4 : lies;
}

/// The game's own server works only while a request is under way.
Http::Response Deliver(const Http::Request& request) {
    // The server runs in this process, so it would otherwise feel the game's full disk and wrong
    // clock. With the device 3600 seconds ahead, the clock goes back by 3600 for the request and
    // forward again after it. Both changes must be undone before the game runs on.
    LimitFiles(isServersDiskFull);
    Driver::ShiftWallClock(-clockError);
    Http::Response response = Http::SendDirectly(request);
    Driver::ShiftWallClock(clockError);
    LimitFiles(isDiskFull);
    // Only JSON bodies are falsified. The path is noted as struck, so that errors which name it
    // are explained.
    if (lies > 0 && response.Body.starts_with('{') && chance.Value() < LikelihoodOfALie()) {
        response.Body = FalsifyReply(response.Body);
        struckPaths.push_back(Http::PathOf(request.Url).value_or(request.Url));
    }
    return response;
}

Http::Response Meet(const Http::Request& request, const std::optional<Forecast>& mishap) {
    if (!mishap) {
        return Deliver(request);
    }
    switch (mishap->What) {
    case Mishap::Refusal:
        return Refuse(request, mishap->Code);
    case Mishap::LostReply:
        // The reply is dropped on purpose: the server must have acted on the request.
        Deliver(request);
        break;
    case Mishap::LostRequest:
        break;
    }
    return Failure(request, "The connection was lost");
}

/// Whoever waits for the reply gives up when its time is over.
double Delay(const Http::Request& request, Http::Response& response) {
    const double delay = mostDelay > 0 ? chance.Range(leastDelay, mostDelay) : 0;
    // The limit on the whole request counts first, and the idle limit only stands in for it. With
    // a delay of 12 seconds and a limit of 10, the reply becomes a timeout that arrives after 10,
    // though the server has long done its work.
    const double patience = request.TimeoutSeconds > 0 ? request.TimeoutSeconds : request.IdleTimeoutSeconds;
    if (delay > patience) {
        response = Failure(request, "Timeout was reached");
    }
    return std::min(delay, patience);
}

bool IsStruck(std::string_view part) {
    return std::ranges::any_of(struckPaths, [&](const std::string& path) { return Contains(path, part); });
}

/// The tables may have become newer than the key that the game was told, as when the device sleeps in between.
bool IsKeyOutdated(std::string_view path, const Http::Response& response) {
    constexpr std::string_view KeyMark = "\"master_crypto_key\":\"";
    // Kept between calls, because the key comes in one reply and the tables in a later one.
    static std::string key;
    if (const auto place = response.Body.find(KeyMark); place != std::string::npos) {
        const std::size_t start = place + KeyMark.size();
        key = response.Body.substr(start, response.Body.find('"', start) - start);
    }
    // A JSON answer to this path is a refusal and holds no tables to open.
    if (!Contains(path, "get_master_data") || response.ContentType == Kestrel::Network::Wire::JsonContentType) {
        return false;
    }
    try {
        // A wrong key shows itself in two ways: unsealing throws, or it succeeds and yields bytes
        // that do not begin with "PK".
        return !AsText(Crypto::Unseal(AsBytes(response.Body), key, Crypto::Filler::Anything)).starts_with("PK");
    } catch (const CryptoError&) {
        return true;
    }
}

int ResultCodeOf(const Http::Response& response) {
    constexpr std::string_view Key = "\"result_code\":";
    if (response.Failed()) {
        return ResultCode::NoAnswer;
    }
    const auto place =
        response.ContentType == Kestrel::Network::Wire::JsonContentType ? response.Body.find(Key) : std::string::npos;
    // `atoi` stops at the first character that is no digit, so the rest of the body does no harm.
    // A reply without a code, such as a download, counts as a success.
    return place == std::string::npos ? ResultCode::Success : std::atoi(response.Body.c_str() + place + Key.size());
}

/// The virtual clock sends one request after the other, so nothing here needs a lock.
Http::Response PassOn(const Http::Request& request) {
    const std::optional<Forecast> mishap = NextMishap(request);
    Http::Response response = Meet(request, mishap);
    // Has to be settled before `Delay`, which may put a timeout in place of a good reply. That
    // timeout is the weather's doing, and a failure that was there before is not.
    const bool failsByItself = !mishap && response.Failed();
    const double delay = Delay(request, response);
    Background::DelayResult(delay);
    // A quick reply to a later request must not move this back before a slow one that is still
    // out.
    lastAnswerAt = std::max(lastAnswerAt, Time::Realtime() + delay);

    const std::string path = Http::PathOf(request.Url).value_or(request.Url);
    const bool isKeyOutdated = !mishap && !response.Failed() && IsKeyOutdated(path, response);
    if (mishap || isKeyOutdated || (response.Failed() && !failsByItself)) {
        struckPaths.push_back(path);
    }
    if (IsCall(request)) {
        const int code = isKeyOutdated ? AppResultCode::MasterDataNotFound : ResultCodeOf(response);
        Wins::Follow(request, code);
        // Searched before the new entry is added, or it would find itself. A request sent at 10
        // and answered at 13 makes another to the same path at 12 a repeated one, if the scene is
        // still the same.
        const bool isRepeated = std::ranges::any_of(exchanges, [&](const Exchange& other) {
            return other.Path == path && other.AnsweredAt > Time::Realtime() && other.Scene == Scenes::Active();
        });
        exchanges.push_back({.Path = path,
                             .Scene = Scenes::Active(),
                             .SentAt = Time::Realtime(),
                             .AnsweredAt = Time::Realtime() + delay,
                             .ResultCode = code,
                             .IsStaged = mishap.has_value() || isKeyOutdated || isServersDiskFull ||
                                         (code == ResultCode::NoAnswer && !failsByItself),
                             .IsRepeated = isRepeated});
    }
    return response;
}

// Runs while the statics are initialised, so the line is in place before `main` begins.
[[maybe_unused]] const bool isBetween = [] {
    Http::SetLine(PassOn);
    return true;
}();

/// The words after the first are "[COUNT] [deed]".
void Expect(Forecast forecast, const std::vector<std::string>& words) {
    // "reply 3 deed" adds three lost replies that wait for deeds, and "reply" alone adds one for
    // whatever request comes next.
    forecast.IsForDeed = words.back() == "deed";
    ahead.insert(ahead.end(), words.size() > 1 ? ParseInt(words[1]) : 1, forecast);
}

const Driver::Command Late("late", [](const std::string& arguments, Driver::Reply&) {
    const std::vector<float> seconds = ParseNumbers(arguments);
    // Checked before anything is stored, so a bad command leaves the old delays. A single number
    // serves as both bounds.
    if (seconds.empty() || seconds.size() > 2 || seconds.front() < 0 || seconds.back() < seconds.front()) {
        throw std::invalid_argument("expected LEAST [MOST]");
    }
    leastDelay = seconds.front();
    mostDelay = seconds.back();
    chance = RandomGenerator(Random::Cosmetic().Next());
});

const Driver::Command Lose("lose", [](const std::string& arguments, Driver::Reply&) {
    const auto words = Split(arguments, ' ');
    const bool isRequest = words.front() == "request";
    if (!isRequest && words.front() != "reply") {
        throw std::invalid_argument("expected request or reply, and [COUNT] [deed]");
    }
    Expect({isRequest ? Mishap::LostRequest : Mishap::LostReply}, words);
});

const Driver::Command RefuseNext("refuse", [](const std::string& arguments, Driver::Reply&) {
    const auto words = Split(arguments, ' ');
    Expect({Mishap::Refusal, ParseInt(words.front())}, words);
});

/// A lie may not keep the game busy for ever. Counted is its own work, whatever else the machine has to do.
void ExpectAnEnd() {
    constexpr int MostSecondsOfAFrame = 20;
    // The timer counts the processor time of this process and fires once, with a signal that ends
    // the process by default. A time of zero disarms it.
    const itimerval limit{{}, {.tv_sec = lies > 0 ? MostSecondsOfAFrame : 0}};
    setitimer(ITIMER_PROF, &limit, nullptr);
}

// Starts the count again in each frame. Without that, the limit would hold for the whole run
// instead of for one frame.
const Loop::System Watchdog(Loop::Phase::Input, [] {
    if (lies > 0) {
        ExpectAnEnd();
    }
});

const Driver::Command Lie("lie", [](const std::string& probability, Driver::Reply&) {
    lies = ParseFloat(probability);
    chance = RandomGenerator(Random::Cosmetic().Next());
});

const Driver::Command Disk("disk", [](const std::string& state, Driver::Reply&) {
    // Writing past the limit raises this signal, which by default ends the process. Ignored, it
    // lets the write fail with `EFBIG`, as `Explains` expects.
    std::signal(SIGXFSZ, SIG_IGN);
    isServersDiskFull = state == "full everywhere";
    isDiskFull = isServersDiskFull || state == "full";
    wasDiskFull |= isDiskFull;
    LimitFiles(isDiskFull);
});

const Driver::Command Account("account", [](const std::string& place, Driver::Reply&) {
    isAccountElsewhere = place == "elsewhere";
});

const Driver::Command Fair("fair", [](const std::string&, Driver::Reply&) { Clear(); });

/// Somebody sets the device's clock. A server on the same machine follows it, unless "device" stands behind the
/// seconds.
const Driver::Command Clock("clock", [](const std::string& arguments, Driver::Reply&) {
    const auto words = Split(arguments, ' ');
    // The shift is measured and added up, so several commands in a row sum to the whole error. It
    // goes into the environment, where `clockError` finds it at the next start.
    const std::int64_t before = DateTime::UtcNow().ToUnixSeconds();
    Driver::ShiftWallClock(ParseLong(words.front()));
    if (words.back() == "device") {
        clockError += DateTime::UtcNow().ToUnixSeconds() - before;
        setenv(ClockErrorNote, std::to_string(clockError).c_str(), true);
    }
});

/// As when the device sleeps.
const Driver::Command Sleep("sleep",
                            [](const std::string& seconds, Driver::Reply&) { Loop::Step(ParseDouble(seconds)); });

} // namespace

void Clear() {
    leastDelay = mostDelay = 0;
    ahead.clear();
    lies = 0;
    // Must come after `lies` is zero, since only then does it disarm the timer.
    ExpectAnEnd();
    isAccountElsewhere = false;
    isDiskFull = isServersDiskFull = false;
    LimitFiles(false);
}

std::vector<Exchange> TakeAnswered() {
    const auto isOut = [](const Exchange& exchange) { return exchange.AnsweredAt > Time::Realtime(); };
    // Requests still out move to the front and stay. The answered ones behind them are copied,
    // erased and sorted by the time of their answer, and equal times keep the order of sending.
    const auto answered = std::ranges::stable_partition(exchanges, isOut);
    std::vector<Exchange> taken(answered.begin(), answered.end());
    exchanges.erase(answered.begin(), answered.end());
    std::ranges::stable_sort(taken, {}, &Exchange::AnsweredAt);
    return taken;
}

bool IsDiskFull() {
    return isDiskFull;
}

double LastAnswerAt() {
    return lastAnswerAt;
}

bool MayHaveSpoilt(std::string_view part) {
    return wasDiskFull || IsStruck(part);
}

// Each kind of message is excused only if the weather that causes it is or was there. Full disks
// count only while they last, but struck paths count until the process ends.
bool Explains(std::string_view error) {
    const auto isAbout = [&](int reason) { return Contains(error, std::generic_category().message(reason)); };
    const bool isAboutAssets = Contains(error, "could not be loaded") || Contains(error, "読み込みに失敗");
    const bool isAboutDamage = Contains(error, "破損している可能性") || Contains(error, "is damaged");
    return (std::getenv(DamageNote) && isAboutDamage) ||
           (isDiskFull && (isAbout(EFBIG) || isAbout(EIO) || isAboutAssets)) ||
           (isServersDiskFull && error.starts_with("server: ")) || (IsStruck(".bundle") && isAboutAssets) ||
           (IsStruck("get_master_data") && Contains(error, "マスターデータの読込に失敗")) ||
           std::ranges::any_of(struckPaths, [&](const std::string& path) { return Contains(error, path); });
}

} // namespace Quor::Weather
