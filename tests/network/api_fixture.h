/*
 * Gives network tests a server that answers from a script, together with Api settings that point
 * to it. A test queues its answers first, starts a call and then runs the loop through Finish
 * until the reply has been handled. Log lines are gathered in one string so that tests can search
 * them.
 */
#pragma once

#include "base/log.h"
#include "engine/loop/loop.h"
#include "network/api.h"
#include "protocol/wire/envelope.h"
#include "tests/network/scripted_server.h"

#include <gtest/gtest.h>

namespace Quor::Testing {

using Kestrel::Network::Api;

/// Points `Api` at a scripted server, with encryption off, and collects the log.
class ApiFixture : public testing::Test {
protected:
    static constexpr const char* ProfileKey = "0123456789abcdef";

    // These settings are shared by the whole program, so they are set anew for each test, which
    // may then change them freely. Remote already exists at this point because members are built
    // before this body.
    ApiFixture() {
        Api::BaseUri = Remote.Address() + "api";
        Api::HashSecret = "hash-secret";
        Api::DefaultTemporaryCryptoKey = ProfileKey;
        Api::UseEncrypt = false;
        Api::TimeoutSeconds = 0;
        Api::ClearSession();
        _formerHandler = Log::SetHandler([this](Log::Level, std::string_view line) { Logged += line; });
    }

    ~ApiFixture() override {
        // The loop is reset while the server and the log text still exist. The log handler refers
        // to this object, so the former one must be back before the object is gone.
        Loop::Reset();
        Log::SetHandler(_formerHandler);
    }

    static DateTime ServerTime() { return DateTime(2530, 1, 2, 3, 4, 5, DateTimeKind::Utc); }

    // Answers are used in the order in which they were queued, one for each request.
    void Answer(int resultCode, std::string_view payload = "{}", const NullableText& key = nullptr) {
        Remote.Queue(ScriptedServer::Reply(Kestrel::Network::Wire::MakeReply(resultCode, ServerTime(), payload, key)));
    }

    template <class T>
    static T Finish(const Task<T>& task) {
        // A call that never ends fails the test after this many frames instead of hanging it.
        constexpr int MostFrames = 600;
        for (int frame = 0; frame < MostFrames && !task.IsDone(); ++frame) {
            Loop::RunFrames();
        }
        if (!task.IsDone()) {
            throw std::runtime_error("The task never finished");
        }
        return task.Result();
    }

    ScriptedServer Remote;
    std::string Logged;

private:
    Log::Handler _formerHandler;
};

} // namespace Quor::Testing
