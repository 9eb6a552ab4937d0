#include "base/log.h"
#include "network/api_post.h"
#include "network/resolvers.h"
#include "platform/http/http.h"
#include "protocol/models/all.h"

#include <cstdlib>

namespace Quor::Kestrel::Network {
namespace {

/// Any bytes give either data or an error, and data that was read can be written and read again.
template <class Response>
void Decode(const Http::Response& reply) {
    Shared<Response> data;
    const ApiResult result = Api::ResponseResolver->Resolve(
        reply, [&](Json::Value payload, PayloadState state) { data = ReadData<Response>(payload, state); });
    if (!result.Error && !data) {
        std::abort();
    }
    if (data) {
        Json::Deserialize<Response>(Json::Serialize(data));
    }
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, std::size_t size) {
    Log::SetHandler([](Log::Level, std::string_view) {});
    Api::UseEncrypt = true;
    Api::DefaultTemporaryCryptoKey = "0123456789abcdef";

    const Http::Response reply{.Body = std::string(bytes, size)};
    Decode<Models::GetServerInfoResponse>(reply);
    Decode<Models::FinishBattleResponse>(reply);
    Decode<Models::GetMailListResponse>(reply);
    return 0;
}

} // namespace Quor::Kestrel::Network
