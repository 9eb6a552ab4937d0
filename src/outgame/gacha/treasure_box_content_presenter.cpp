#include "outgame/gacha/treasure_box_content_presenter.h"

namespace Quor {

REGISTER_COMPONENT(TreasureBoxContentPresenter);

} // namespace Quor
