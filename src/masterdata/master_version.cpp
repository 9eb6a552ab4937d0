#include "masterdata/master_version.h"

#include "network/api.h"

namespace Quor::Kestrel {

void ReportMasterVersion(std::string hash) {
    Network::Api::MasterDataVersionHash = std::move(hash);
}

} // namespace Quor::Kestrel
