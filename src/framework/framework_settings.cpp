#include "framework/framework_settings.h"

#include "base/files.h"
#include "network/models/wire/formatter.h"

namespace Quor::Kestrel {
namespace {

FrameworkSettings Load() {
    const std::string path = ExecutableFolder() + "/../content/framework_settings.json";
    return Files::Exists(path) ? Json::Deserialize<FrameworkSettings>(Files::ReadText(path)) : FrameworkSettings();
}

} // namespace

FrameworkSettings& FrameworkSettings::Object() {
    static FrameworkSettings settings = Load();
    return settings;
}

} // namespace Quor::Kestrel
