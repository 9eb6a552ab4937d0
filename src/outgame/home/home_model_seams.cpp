#include "outgame/home/home_model.h"

#include "outgame/shell/not_available.h"

namespace Quor {

// TODO(tutorial): report the tutorial to the server. Until then it is only noted for this run.
Task<> HomeModel::RequestSetTriggerTutorial(int id) {
    AddTriggerTutorialIds(id);
    return {};
}

} // namespace Quor
