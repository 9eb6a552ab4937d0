#pragma once

#include "engine/engine.h"

namespace Quor {

class Button;
class Image;
class SeasonPassItemView;
class Text;

/// The home tab's season button, with the level and the way to the next. It is hidden outside a season.
class SeasonGaugeView final : public Component {
public:
    void SetSeasonData();

    /// Fills the gauge from `currentPoint`, level by level. Gains that come meanwhile lengthen the same run.
    void SeasonDataAnimation(int addPoint, int currentPoint);

    Ref<Button> SeasonButton;
    Ref<Quor::SeasonPassItemView> SeasonPassItemView;

private:
    Routine SeasonGaugeAnimation(int currentPoint);
    void ShowNextLevel();

    Ref<Text> _seasonText;
    Ref<Text> _seasonLevelText;
    Ref<Image> _seasonLevelGauge;
    FIELDS(SeasonButton, SeasonPassItemView, _seasonText, _seasonLevelText, _seasonLevelGauge)

    int _queuedPoints = 0;
    RoutineHandle _animation;
};

} // namespace Quor
