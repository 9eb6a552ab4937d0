/*
 * Answers the game's requests apart from the sockets. A POST takes the lock, reads the clock,
 * publishes the month's tables if the month has turned, checks the signature and then runs its
 * endpoint in a transaction; refusals and errors become replies with a result code. A GET returns
 * an odds page or a file. The tables, the archive and its key change together in Publish, under
 * the same lock that the requests hold.
 */
#include "server/service.h"

#include "base/crypto.h"
#include "base/files.h"
#include "base/log.h"
#include "protocol/wire/api_response.h"
#include "protocol/wire/envelope.h"
#include "server/endpoint.h"
#include "server/json_file.h"
#include "server/odds_page.h"
#include "server/static_files.h"

#include <algorithm>
#include <random>

namespace Quor::LocalServer {
namespace {

namespace Wire = Kestrel::Network::Wire;

constexpr std::string_view ApiRoot = "/api";
constexpr std::string_view MasterDataPath = "/api/app/get_master_data";

Records<Models::Campaign> ReadCampaigns(const std::string& path) {
    // Campaigns are optional, and without the file the list is null. The mail file below is read
    // without such a check.
    return Files::Exists(path) ? ReadJsonFile<Records<Models::Campaign>>(path) : nullptr;
}

// The master key and archive are not set here; Publish fills them in before the first request.
Deployment Deploy(const Options& options, const std::string& origin) {
    return {
        .Origin = origin,
        .CatalogHash = Files::ReadText(options.ContentFolder + "/server/assets/catalog.hash"),
        .Campaigns = ReadCampaigns(options.ContentFolder + "/server/campaigns.json"),
        .Post = ReadJsonFile<PostOffice>(options.ContentFolder + "/server/mail.json"),
        .SettlesAccounts = options.SettlesAccounts,
    };
}

std::string RefusalPayload(int resultCode) {
    using namespace Kestrel::Network;
    const ErrorObject error{.ResponseCode = Response::Ok, .Message = "refused with code " + std::to_string(resultCode)};
    return Json::Serialize(ErrorResponseFormat{Share(error)});
}

Response JsonResponse(int resultCode, DateTime now, std::string_view payload, const NullableText& key) {
    return {.ContentType = Wire::JsonContentType, .Body = Wire::MakeReply(resultCode, now, payload, key)};
}

} // namespace

// Members are initialised in the order of their declaration, so _accounts exists before _clock is
// loaded from it. Publish needs _scenario and _deployment as well, and so waits for the body.
Service::Service(const Options& options, const std::string& origin)
    : _options(options), _packedTables(MasterData::ReadTableFiles(options.ContentFolder + "/tables")),
      _packedArchive(Files::ReadBytes(options.ContentFolder + "/server/master.zip")),
      _deployment(Deploy(options, origin)), _accounts(options.DataFolder), _clock(_accounts.LoadClock()),
      _dice(options.Seed.value_or(std::random_device()())), _scenario(options.ScenarioFile) {
    // Broken content or a broken scenario file is reported at the start rather than by the first request.
    Publish(ReadClock().ToUnixSeconds());
}

// Runs at each POST that gets past a staged HTTP failure, and returns at once while the month is
// the same.
void Service::Publish(UnixTime now) {
    if (_data && _data->IsOfMonth(now)) {
        return;
    }
    // The comment makes every month an update, so that clients read anew what the turn of the round has cleared.
    const Bytes archive =
        MasterData::ReviseZip(_packedArchive, Terms::Place(_packedTables, now), ToDate(now).ToString("yyyy-MM"));
    // The old tables leave with their key before it is replaced below, so TablesFor can still
    // match them. One earlier set is kept: when April comes, March takes the place of February.
    if (_data) {
        _lastMonth.emplace(std::move(*_data), std::move(_deployment.MasterKey));
    }
    // A client downloads the archive again when its own no longer opens with the key.
    _deployment.MasterKey = Crypto::Sha256Hex(archive);
    // The digest of the plain archive is both the key that seals it and the version that TablesFor
    // compares with a request's hash.
    _deployment.MasterArchive = AsText(Crypto::Seal(archive, _deployment.MasterKey));
    _data.emplace(_packedTables, now);
}

Response Service::Post(const Request& request) {
    const std::scoped_lock lock(_mutex);
    const StagedFailure failure = _scenario.TakeFailure(request.Path).value_or(StagedFailure());
    if (failure.HttpStatus != 0) {
        return {.Status = failure.HttpStatus};
    }

    const DateTime now = Now();
    // A caller who is not recognised may not have the key, and is answered in plain.
    NullableText key;
    int resultCode = failure.ResultCode;
    try {
        // Comes before the endpoint runs, so that the first request of a new month already meets
        // the new tables.
        Publish(now.ToUnixSeconds());
        Session* session = Authenticate(request);
        key = KeyOf(session);
        // A staged refusal is thrown only after the key is known, so it is enciphered like one
        // from an endpoint.
        Require(resultCode == Code::Success, resultCode);
        // The archive goes out as it is, already sealed and without the JSON envelope. It needs a
        // valid signature but opens no transaction.
        Response response = request.Path == MasterDataPath
                                ? Response{.ContentType = BinaryContentType, .Body = _deployment.MasterArchive}
                                : JsonResponse(Code::Success, now, Dispatch(request, session, now), key);
        response.CutShort = failure.CutShort;
        return response;
    } catch (const Refusal& refusal) {
        resultCode = refusal.ResultCode;
    } catch (const StorageError&) {
        Log::CurrentException("server: " + request.Path);
        resultCode = Code::FileNotOpen;
    } catch (const std::exception&) {
        Log::CurrentException("server: " + request.Path);
        resultCode = Code::UnknownError;
    }
    // The HTTP status stays 200 here; the result code tells the client what went wrong.
    return JsonResponse(resultCode, now, RefusalPayload(resultCode), key);
}

Response Service::Get(const std::string& path) {
    std::unique_lock lock(_mutex);
    const StagedFailure failure = _scenario.TakeFailure(path).value_or(StagedFailure());
    if (failure.HttpStatus != 0) {
        return {.Status = failure.HttpStatus};
    }
    const std::optional<std::string> odds = OddsPage(*_data, path);
    // The odds page needs the current tables and therefore the lock. Files depend only on constant
    // options, so a slow read need not hold up other requests.
    lock.unlock();
    Response response = odds ? Response{.ContentType = HtmlContentType, .Body = *odds}
                             : ServeFile(_options.ContentFolder + "/server", path);
    response.CutShort = failure.CutShort;
    return response;
}

Session* Service::Authenticate(const Request& request) {
    // The hash covers path, body and session id, and is checked before the session is looked up,
    // so a badly signed request does not touch the order of sessions.
    const auto expected = Wire::CreateHash(request.Path, request.Body, request.SessionId, _options.Profile.HashSecret);
    Require(Crypto::SecretsEqual(expected, request.Hash), Code::InvalidRequestHash);
    if (request.SessionId.empty()) {
        return nullptr;
    }
    Session* session = _sessions.Find(request.SessionId);
    Require(session, Code::SessionError);
    return session;
}

std::string Service::Dispatch(const Request& request, Session* session, DateTime now) {
    Require(request.Path.starts_with(ApiRoot), Code::ProhibitedMethod);
    const Endpoint* endpoint = Endpoint::Find(request.Path.substr(ApiRoot.size()));
    Require(endpoint, Code::ProhibitedMethod);
    const TestScenario& scenario = _scenario.Current();
    // Open endpoints go on working without a session and during maintenance.
    if (endpoint->Needs != Access::Open) {
        Require(session, Code::SessionError);
        Require(!scenario.Maintenance, Code::MaintenanceAll);
    }
    const GameData& data = TablesFor(*endpoint, request.MasterHash);

    // An exception from here on skips the commit.
    auto transaction = _accounts.Begin();
    // A battle that reaches April with March's tables is played at 31 March 23:59:58, when their
    // monthly terms are still open. With the current tables this changes nothing but the month's
    // last second.
    const UnixTime time = std::min(now.ToUnixSeconds(), data.LastMoment());
    Call call{_deployment, data, scenario, _accounts, _sessions, _dice, session, time};
    std::string payload = endpoint->Answer(call, Open(request.Body, session));
    if (session) {
        // Saved before the commit, so the clock goes into the same transaction as the endpoint's
        // changes.
        _accounts.SaveClock(_clock);
    }
    _accounts.Commit(transaction);
    return payload;
}

const GameData& Service::TablesFor(const Endpoint& endpoint, const std::string& masterHash) const {
    if (endpoint.Needs == Access::Open || masterHash.empty() || masterHash == _deployment.MasterKey) {
        return *_data;
    }
    // Only battle endpoints may go on with the previous month's tables, and only if the client's
    // hash is that month's key. Any other hash is refused.
    Require(endpoint.Needs == Access::Battle && _lastMonth && _lastMonth->MasterKey == masterHash,
            Code::InvalidMasterDataVersionHash);
    return _lastMonth->Data;
}

std::string Service::Open(const std::string& body, const Session* session) const {
    if (!_options.Profile.RequestEncryption) {
        return body;
    }
    try {
        return Wire::OpenRequest(body, KeyOf(session));
    } catch (const std::exception&) {
        // Gives a body that cannot be opened its own result code instead of the one for unknown
        // errors.
        throw Refusal{Code::DecryptFailure};
    }
}

NullableText Service::KeyOf(const Session* session) const {
    if (!_options.Profile.RequestEncryption) {
        return nullptr;
    }
    // Before there is a session, both sides use the profile's common key.
    return session ? session->Key : _options.Profile.CryptoCommonKey;
}

DateTime Service::Now() {
    const DateTime reading = ReadClock();
    // If the clock reads 1000 and Advance returns 1060, the lead is 60 seconds, which are added to
    // the reading.
    const UnixTime lead = _clock.Advance(reading.ToUnixSeconds()) - reading.ToUnixSeconds();
    return reading.AddSeconds(static_cast<double>(lead)).ToLocalTime();
}

DateTime Service::ReadClock() {
    const TestScenario& scenario = _scenario.Current();
    const DateTime base = scenario.Now ? scenario.Now->ToUniversalTime() : _options.Clock();
    // The offset also applies to a staged time: 12:00:00 with an offset of 90 becomes 12:01:30.
    return base.AddSeconds(static_cast<double>(scenario.ClockOffsetSeconds));
}

} // namespace Quor::LocalServer
