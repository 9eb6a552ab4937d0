#include "engine/scene/lookup.h"
#include "outgame/home/home_presenter.h"

namespace Quor {

/// Tells the home tab when tips can be shown. Their dialog is a widget, since every feature opens it.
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
