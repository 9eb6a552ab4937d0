#pragma once

namespace Quor::Gl {

/// Makes sure that this thread has a context: the window's, or else one that needs no display and lasts for the rest
/// of the run. Throws when there is none to be had.
void EnsureContext();

} // namespace Quor::Gl
