#pragma once

#include "engine/scene/component.h"

namespace Quor {

class BattleUIView;
class Canvas;
class DimEffect;
class OugiManager;

/// On the parent of an agent's special move: hands it the battle's interface, and starts it.
class OugiTimelineBinding final : public Component {
public:
    void SetOugiDirector(Ref<OugiManager> ougi);
    void Play();

private:
    Ref<DimEffect> _dimEffect;
    Ref<BattleUIView> _battleUI;
    Ref<Canvas> _padCanvas;
    FIELDS(_dimEffect, _battleUI, _padCanvas)

    Ref<OugiManager> _ougi;
};

} // namespace Quor
