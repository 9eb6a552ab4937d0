/*
 * Links a special move's manager to the battle interface; `Play` does nothing until
 * `SetOugiDirector` has supplied the manager.
 */
#include "battle/units/special_moves/ougi_timeline_binding.h"

#include "app/fade/dim_effect.h"
#include "battle/hud/battle_ui_view.h"
#include "battle/units/special_moves/ougi_manager.h"
#include "engine/ui/canvas.h"

namespace Quor {

REGISTER_COMPONENT(OugiTimelineBinding);

void OugiTimelineBinding::SetOugiDirector(Ref<OugiManager> ougi) {
    _ougi = ougi;
    ougi->SetReferenceValue(_dimEffect, _battleUI, _padCanvas);
}

void OugiTimelineBinding::Play() {
    if (_ougi) {
        _ougi->Play();
    }
}

} // namespace Quor
