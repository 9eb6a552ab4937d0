#pragma once

#include "engine/scene/component.h"
#include "sound/sound_define.h"

namespace Quor {

/// Gives an effect its sound: plays whenever the node is switched on.
class AppearanceSound final : public Component {
    void OnEnable() override;

    SoundDefine::SEType _seType = SoundDefine::SEType::None;
    /// For a clip that has no cue.
    std::string _seName;
    FIELDS(_seType, _seName)
};

} // namespace Quor
