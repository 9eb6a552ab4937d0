/*
 * Reads the settings from the game's content and keeps them in one object, which callers share and
 * can change in memory.
 */
#include "framework/framework_settings.h"

#include "engine/assets/content.h"
#include "protocol/wire/formatter.h"

namespace Quor::Kestrel {
namespace {

constexpr std::string_view ResourcePath = "framework_settings.json";

FrameworkSettings Load() {
    if (!Content::Exists(ResourcePath)) {
        return {};
    }
    return Json::Deserialize<FrameworkSettings>(Content::Read(ResourcePath));
}

} // namespace

FrameworkSettings& FrameworkSettings::Object() {
    // If loading throws, the object stays unmade and the next call loads again.
    static FrameworkSettings settings = Load();
    return settings;
}

} // namespace Quor::Kestrel
