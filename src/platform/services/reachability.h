#pragma once

/// Stands in for the phone's report on its network. A server on loopback is always within reach.
namespace Quor::Reachability {

/// What the stand-in reports.
inline bool IsReachable = true;

} // namespace Quor::Reachability
