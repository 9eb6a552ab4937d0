#pragma once

#include <string>

namespace Quor::Kestrel {

/// Has every request from now on name the archive that the tables came from.
void ReportMasterVersion(std::string hash);

} // namespace Quor::Kestrel
