#pragma once

#include "engine/scene/component.h"
#include "engine/ui/pointer.h"
#include "sound/sound_define.h"

namespace Quor {

/// Plays a cue when its node is clicked, unless the node's control is refusing taps.
class SelectableClickSound final : public Component, public IPointerUpHandler, public IPointerClickHandler {
public:
    void SetSESound(SoundDefine::SEType type) { _seType = type; }
    /// Plays only when the effect cue is `None`.
    void SetBGMSound(SoundDefine::BGMType type) { _bgmType = type; }

    void OnPointerUp(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;

private:
    bool IsControlUsable() const;

    SoundDefine::SEType _seType = SoundDefine::SEType::Ok;
    SoundDefine::BGMType _bgmType = SoundDefine::BGMType::None;
    FIELDS(_seType, _bgmType)

    std::optional<bool> _wasUsableAtRelease;
};

} // namespace Quor
