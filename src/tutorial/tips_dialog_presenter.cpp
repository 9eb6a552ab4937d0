#include "engine/scene/lookup.h"
#include "outgame/home/home_presenter.h"

namespace Quor {

/// Shows the pages of tips. The home tab waits for its first frame.
// TODO(tutorial): the dialog itself.
class TipsDialogPresenter final : public Kestrel::PresenterBase {
public:
    /// After the home tab, which must be listening by then.
    static constexpr int ExecutionOrder = 1;

    void Initialize() override {
        if (const auto home = FindComponent<HomePresenter>()) {
            home->ReactiveTipsReady.Set(true);
        }
        IsInitialized = true;
    }
};

REGISTER_COMPONENT(TipsDialogPresenter);

} // namespace Quor
