#include "app/fade/dim_effect.h"

namespace Quor {

REGISTER_COMPONENT(DimEffect);

void DimEffect::ChangeDuration(float value) {
    _duration = value;
    if (_dimEffectRenderer) {
        _dimEffectRenderer->Color = _fogColor;
        _dimEffectRenderer->Opacity = value;
        _dimEffectRenderer->GetNode()->SetActive(value > 0);
    }
}

} // namespace Quor
