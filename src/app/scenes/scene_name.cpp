/*
 * Translates the scene numbers of the master data into the main scenes. `Download` and `Retry` are
 * never returned, and a number without a case throws, with its name in the message.
 */
#include "app/scenes/scene_name.h"

#include "base/enum_names.h"

#include <fmt/core.h>

#include <stdexcept>

namespace Quor::SceneNumberExtensions {

SceneName ToSceneName(MasterConst::SceneNumber sceneNumber) {
    using enum MasterConst::SceneNumber;
    switch (sceneNumber) {
    case Title:
        return SceneName::Title;
    case Home:
        return SceneName::Home;
    case Battle:
        return SceneName::Battle;
    default:
        throw std::logic_error(fmt::format("未知のcaseです。 case {0}", EnumName(sceneNumber)));
    }
}

} // namespace Quor::SceneNumberExtensions
