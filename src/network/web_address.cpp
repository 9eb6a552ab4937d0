#include "network/web_address.h"

#include "base/crypto.h"
#include "network/api.h"

namespace Quor::WebAddress {

std::string Resolve(std::string address) {
    if (address.ends_with('/')) {
        address.pop_back();
    }
    if (address.starts_with('/')) {
        const std::string& server = Kestrel::Network::Api::BaseUri;
        address.insert(0, server.substr(0, server.find('/', server.find("//") + 2)));
    }
    return address;
}

std::string WithViewId(std::string address, std::string_view viewId) {
    return Resolve(std::move(address)) + "?view_id=" + PercentEncode(viewId);
}

} // namespace Quor::WebAddress
