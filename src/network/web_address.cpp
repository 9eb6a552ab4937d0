/*
 * Resolves page addresses by trimming one trailing slash before adding the site address, then lets
 * callers append an encoded viewer id.
 */
#include "network/web_address.h"

#include "base/crypto.h"
#include "network/api.h"

namespace Quor::WebAddress {

std::string Resolve(std::string address) {
    if (address.ends_with('/')) {
        address.pop_back();
    }
    if (address.starts_with('/')) {
        address.insert(0, Kestrel::Network::Api::SiteAddress());
    }
    return address;
}

// The address must not hold a query yet, because the parameter is joined with a question mark.
std::string WithViewId(std::string address, std::string_view viewId) {
    return Resolve(std::move(address)) + "?view_id=" + PercentEncode(viewId);
}

} // namespace Quor::WebAddress
