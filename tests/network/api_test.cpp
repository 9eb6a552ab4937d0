/*
 * Sends calls through the Api to the scripted server and checks both sides: what goes out as path,
 * headers, body and signature, and what comes back as data or as a classified error. Whatever goes
 * wrong on the way ends up in the response as an error type, a result code and an HTTP status, so
 * callers need not catch anything. The encryption and session settings are changed by the tests
 * that need them and are reset by the fixture for the next one.
 */
#include "base/crypto.h"
#include "base/files.h"
#include "engine/loop/time.h"
#include "network/api_post.h"
#include "network/endpoints/account.h"
#include "network/endpoints/app.h"
#include "network/endpoints/mail.h"
#include "network/endpoints/user.h"
#include "platform/http/http.h"
#include "tests/network/api_fixture.h"

#include <gmock/gmock.h>

namespace Quor::Testing {
namespace {

using namespace Kestrel::Network;
using testing::HasSubstr;
using testing::Not;
using ApiTest = ApiFixture;

TEST_F(ApiTest, APlainCallWithoutARequestSendsNoBodyAndSignsTheWholePath) {
    Answer(0, R"({"user":{"id":7}})");

    const auto response = Finish(Server::User::UserGetUserDataPost());

    ASSERT_FALSE(response.Error);
    EXPECT_EQ(response.Data->User->Id, 7);
    EXPECT_EQ(response.Time, ServerTime());
    const auto request = Remote.Requests().at(0);
    EXPECT_EQ(request.Body, "");
    EXPECT_THAT(request.Head, HasSubstr("POST /api/user/get_user_data "));
    EXPECT_THAT(request.Head, HasSubstr("Content-Type: application/json"));
    // The hash covers the path with its /api prefix, and not just the part that the endpoint
    // names. With neither body nor session, the path and the secret are all there is to sign.
    EXPECT_THAT(request.Head, HasSubstr("REQUESTHASH: " + Crypto::Sha256Hex("/api/user/get_user_data hash-secret")));
    // Without a session the header is left out altogether.
    EXPECT_THAT(request.Head, Not(HasSubstr("X-APPS-SESSIONID")));
}

TEST_F(ApiTest, AListOfIdsThatNothingWasAddedToIsSentAsAnEmptyArray) {
    Answer(0);
    Finish(Server::Mail::MailConfirmMailPost({}));
    EXPECT_THAT(Remote.Requests().at(0).Body, HasSubstr(R"("user_delivery_item_ids":[])"));
}

TEST_F(ApiTest, ASessionEnciphersAndSignsWithItsOwnKeyAndLogsNoSecret) {
    const std::string sessionKey = "fedcba9876543210";
    Api::UseEncrypt = true;
    Api::SessionId = "session-one";
    Api::TemporaryCommonKey = sessionKey;
    // The reply is enciphered with the session's key too, so reading the uuid below shows that the
    // key serves both directions.
    Answer(0, R"({"uuid":"device-id","user":{}})", sessionKey);

    const auto response = Finish(Server::Account::AccountTakeOverDataPost({.TakeOverPass = "hunter22"}));

    ASSERT_FALSE(response.Error);
    EXPECT_EQ(response.Data->Uuid.Text(), "device-id");
    const auto request = Remote.Requests().at(0);
    EXPECT_THAT(Wire::OpenRequest(request.Body, sessionKey), HasSubstr(R"("take_over_pass":"hunter22")"));
    EXPECT_THAT(request.Head, HasSubstr("X-APPS-SESSIONID: session-one"));
    // The signature is taken over the body as sent, which means after enciphering, and it includes
    // the session.
    EXPECT_THAT(request.Head,
                HasSubstr(Wire::CreateHash("/api/account/take_over_data", request.Body, "session-one", "hash-secret")));
    // Covers what was sent, what was received and the settings, as any of them could slip into a
    // log line.
    for (const char* secret : {sessionKey.c_str(), "session-one", "device-id", "hunter22", "hash-secret"}) {
        EXPECT_THAT(Logged, Not(HasSubstr(secret)));
    }
}

TEST_F(ApiTest, ARefusalCarriesTheServersCodeAndError) {
    // Two refusals, one with an error of its own and one without. The first keeps the server's
    // error, whose missing response code stays 0; for the second an error is made up with the HTTP
    // status, 200.
    Answer(1001, R"({"error":{"message":"seen","trace":"here"}})");
    Answer(300);

    const auto explained = Finish(Server::User::UserGetUserDataPost());
    EXPECT_EQ(explained.ResultCode, 1001);
    EXPECT_EQ(explained.Error->ErrorType, ApiErrorType::ServerError);
    EXPECT_EQ(explained.Error->Message.Text(), "seen");
    EXPECT_EQ(explained.Error->ResponseCode, 0);

    EXPECT_EQ(Finish(Server::User::UserGetUserDataPost()).Error->ResponseCode, 200);
}

TEST_F(ApiTest, ClassifiesRepliesThatCannotBeUsed) {
    const auto reply = [](const std::string& body) { return ScriptedServer::Reply(body); };
    // Builds an enciphered reply by hand: a vector of plain letters followed by the given tail,
    // the whole in Base64 again.
    const auto enciphered = [&](const std::string& tail) {
        return reply(R"({"crypt":")" + ToBase64(AsBytes(std::string(Wire::IvLength, 'v') + tail)) + R"("})");
    };
    const std::string whole = reply(R"({"user":{}})");
    const struct {
        const char* Name;
        std::string Raw;
        ApiErrorType Type;
        // Stays 0 where the reply arrived but could not be used; just the failed HTTP status is
        // passed on.
        int Status = 0;
    } cases[] = {
        {"HTTP 500", ScriptedServer::Reply("{}", 500), ApiErrorType::NetworkError, 500},
        {"cut body", whole.substr(0, whole.size() - 2), ApiErrorType::NetworkError},
        {"empty body", reply(""), ApiErrorType::JsonParseError},
        {"broken JSON", reply(R"({"user":)"), ApiErrorType::JsonParseError},
        {"wrong type", reply(R"({"user":{"gold":"many"}})"), ApiErrorType::JsonParseError},
        {"success without its user", reply(R"({"result_code":0})"), ApiErrorType::JsonParseError},
        {"wrong padding", enciphered("AAAAAAAAAAAAAAAAAAAAAA=="), ApiErrorType::CryptoError},
        {"tail is not Base64", enciphered("!!!!"), ApiErrorType::ClientError},
    };
    // Encryption is on, yet the plain replies above must still be judged as JSON and not as failed
    // cipher text.
    Api::UseEncrypt = true;
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.Name);
        Remote.Queue(expected.Raw);
        const auto response = Finish(Server::User::UserGetUserDataPost());
        EXPECT_EQ(response.ResultCode, ResultCode::NoAnswer);
        EXPECT_EQ(response.Error->ErrorType, expected.Type);
        EXPECT_EQ(response.Error->ResponseCode, expected.Status);
        EXPECT_FALSE(response.Data);
    }
}

TEST_F(ApiTest, FramesGoOnWhileASilentServerTimesOut) {
    Api::TimeoutSeconds = 1;
    Time::SetVirtual(false);
    // No answer has been queued, so the server stays silent. Three frames must pass with the call
    // still open, which shows that waiting does not block the loop.
    const auto call = Server::App::AppGetServerTimePost();
    Loop::RunFrames(3);
    EXPECT_FALSE(call.IsDone());

    Time::SetVirtual(true);
    EXPECT_EQ(Finish(call).Error->ErrorType, ApiErrorType::NetworkError);
}

TEST_F(ApiTest, ARefusedConnectionOrABadSettingIsAResultNotAnException) {
    // The temporary server is gone at the end of this statement, which leaves an address where
    // nobody listens.
    Api::BaseUri = ScriptedServer().Address() + "api";
    EXPECT_EQ(Finish(Server::App::AppGetServerTimePost()).Error->ErrorType, ApiErrorType::NetworkError);

    Api::UseEncrypt = true;
    Api::TemporaryCommonKey = "";
    EXPECT_EQ(Finish(Server::App::AppGetServerTimePost()).Error->ErrorType, ApiErrorType::ClientError);

    Api::BaseUri = "file:///etc";
    EXPECT_EQ(Finish(Server::App::AppGetMasterDataPost("")).Error->ErrorType, ApiErrorType::ClientError);
}

TEST_F(ApiTest, RefusesServerTextsThatWouldEscapeAFileNameOrAHeader) {
    // The raw string keeps the backslashes, so the JSON parser is what turns them into a real line
    // break within the value.
    for (const char* payload : {R"({"client_version":"../1"})", R"({"client_version":"1\r\nX: y"})",
                                R"({"asset_bundle_version_hash":"a/b"})"}) {
        Answer(0, payload);
        EXPECT_TRUE(Finish(Server::App::AppGetServerInfoPost({})).Error) << payload;
    }
    // The session id is later sent as a header, where a line break would start another header
    // line.
    Answer(0, R"({"session_id":"a\nb"})");
    EXPECT_TRUE(Finish(Server::App::AppMakeSessionPost({})).Error);
}

TEST_F(ApiTest, ANullInAListMakesTheReplyUnreadable) {
    // Only the list of equipment varies. The call with one plain entry shows that the rest of the
    // payload is acceptable, so the null alone must cause the error.
    const auto errorFor = [&](const std::string& equipments) {
        Answer(0,
               R"({"user":{},"user_party":{},"user_veyras":[],"user_abilities":[],"user_items":[],"user_equipments":)" +
                   equipments + "}");
        return Finish(Server::User::UserGetStartupDataPost()).Error;
    };
    EXPECT_FALSE(errorFor("[{}]"));
    EXPECT_EQ(errorFor("[{},null]")->ErrorType, ApiErrorType::JsonParseError);
}

TEST_F(ApiTest, OnlyACompleteDownloadReplacesTheFile) {
    const TemporaryFolder folder;
    // The folder named master does not exist yet, so the download has to create it.
    const std::string path = folder.Path() + "/master/archive";
    const std::string download = ScriptedServer::Reply("archive", 200, "application/octet-stream");

    Remote.Queue(download);
    EXPECT_EQ(*Finish(Server::App::AppGetMasterDataPost(path)).Data, "archive");

    // A refusal comes as an ordinary reply in place of the file, and the next answer breaks off
    // two bytes early. After both, the file still holds the first download.
    Answer(108);
    EXPECT_EQ(Finish(Server::App::AppGetMasterDataPost(path)).ResultCode, 108);
    Remote.Queue(download.substr(0, download.size() - 2));
    EXPECT_EQ(Finish(Server::App::AppGetMasterDataPost(path)).ResultCode, ResultCode::NoAnswer);
    EXPECT_EQ(Files::ReadText(path), "archive");
}

TEST_F(ApiTest, RawBytesGoOutAsTheyAreAndADownloadTakesABodyAndTellsItsProgress) {
    // The extra blanks would vanish if the body were parsed and written again, so they show that
    // the bytes are sent untouched.
    const std::string json = R"({ "a": 1 })";
    Answer(0);
    EXPECT_FALSE(Finish(Api::Post<ApiModel>("/raw", Bytes(json.begin(), json.end()))).Error);
    EXPECT_EQ(Remote.Requests().at(0).Body, json);

    const auto progress = std::make_shared<Http::Progress>();
    // The progress object is shared with the call: it reads 0 before the download and 1 once
    // everything has arrived.
    EXPECT_EQ(progress->GetProgress(), 0);
    Remote.Queue(ScriptedServer::Reply("archive", 200, "application/octet-stream"));
    const Server::Models::GetMaintenanceTextRequest request{.Language = "en"};
    EXPECT_EQ(*Finish(Api::PostBinaryRequest("/file", request, "", progress)).Data, "archive");
    EXPECT_EQ(Remote.Requests().at(1).Body, R"({"language":"en"})");
    EXPECT_EQ(progress->GetProgress(), 1);
}

TEST_F(ApiTest, AStalledDownloadGivesUp) {
    // Nothing is queued, so no data arrives and the idle limit of one second has to end the call.
    // Otherwise Finish would throw after its last frame.
    EXPECT_TRUE(Finish(Http::Send({.Url = Remote.Address(), .IdleTimeoutSeconds = 1})).Failed());
}

} // namespace
} // namespace Quor::Testing
