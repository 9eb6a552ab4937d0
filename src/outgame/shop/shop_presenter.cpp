#include "outgame/shop/shop_presenter.h"

#include "engine/scene/lookup.h"
#include "outgame/home/home_view.h"

namespace Quor {

REGISTER_COMPONENT(ShopPresenter);

void ShopPresenter::UpdateContent() {
    FindComponent<HomeView>()->BonusIconEvent.Send();
}

} // namespace Quor
