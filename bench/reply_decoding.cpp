/*
 * Measures how long the client takes to turn a large start-up reply into its record. Both
 * benchmarks build the same text once, outside the timed loop. One passes it to the bare JSON
 * parser, the other through the resolver, which is given a reader for the payload.
 */
#include "base/log.h"
#include "network/api_post.h"
#include "network/resolvers.h"
#include "platform/http/http.h"
#include "protocol/models/user_data.h"
#include "protocol/wire/envelope.h"

#include <benchmark/benchmark.h>
#include <rapidjson/document.h>

namespace Quor::Kestrel::Network {
namespace {

constexpr int EquipmentCount = 5000;

/// The start-up reply of a hoarder.
std::string StartupReply() {
    Models::GetStartupDataResponse data{.User = MakeShared<Models::User>(),
                                        .UserParty = MakeShared<Models::UserParty>(),
                                        .UserVeyras = {MakeShared<Models::UserVeyra>()},
                                        .UserAbilities = {MakeShared<Models::UserAbility>()},
                                        .UserItems = {MakeShared<Models::UserItem>()}};
    // The equipment gives the reply its bulk, as the other lists hold a single record. Ids run
    // from 1 to 5000, so no two records are equal.
    for (int id = 1; id <= EquipmentCount; ++id) {
        data.UserEquipments.push_back(Share(Models::UserEquipment{.Id = id, .UserId = 1, .EquipmentId = id}));
    }
    return Wire::MakeReply(ResultCode::Success, DateTime::UtcNow(), Json::Serialize(data), nullptr);
}

/// The yardstick: decoding should take at most twice as long as this.
void StartupReplyBareParse(benchmark::State& state) {
    const std::string text = StartupReply();
    for (auto _ : state) {
        // A new document in each round makes its allocation and release part of the measured time.
        rapidjson::Document document;
        document.Parse(text.c_str());
        benchmark::DoNotOptimize(document);
    }
}

void StartupReplyDecode(benchmark::State& state) {
    Log::SetEnabled(false);
    const Http::Response reply{.Body = StartupReply()};
    // Here `state` is the payload's and hides the benchmark's parameter of the same name.
    const DataReader readData = [](Json::Value payload, PayloadState state) {
        benchmark::DoNotOptimize(ReadData<Models::GetStartupDataResponse>(payload, state));
    };
    for (auto _ : state) {
        // An error marks the benchmark as failed, so that a refused reply does not pass for a fast
        // one.
        if (Api::ResponseResolver->Resolve(reply, readData).Error) {
            state.SkipWithError("the reply did not decode");
        }
    }
}

BENCHMARK(StartupReplyBareParse)->Unit(benchmark::kMillisecond);
BENCHMARK(StartupReplyDecode)->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Quor::Kestrel::Network
