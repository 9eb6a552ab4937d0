#include "server/profile.h"

#include "server/json_file.h"
#include "server/secrets.h"

namespace Quor::LocalServer {

Profile Profile::Generate() {
    return {{.HashSecret = NewToken(), .CryptoCommonKey = NewCipherKey()}};
}

Profile Profile::Read(const std::string& path) {
    return ReadJsonFile<Profile>(path);
}

void Profile::Write(const std::string& path) const {
    Files::Write(path, Json::Serialize(*this));
}

} // namespace Quor::LocalServer
