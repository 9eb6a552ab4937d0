#pragma once

#include <string>

namespace Quor::Kestrel {

/// The base of what any dialog is opened with. It has nothing virtual, so that parameters stay aggregates.
struct DialogParameterBase {};

/// For a dialog that only shows a message.
struct DialogParameter : DialogParameterBase {
    std::string Title;
    std::string Body;
};

} // namespace Quor::Kestrel
