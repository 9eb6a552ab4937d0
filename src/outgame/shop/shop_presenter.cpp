#include "outgame/shop/shop_presenter.h"

namespace Quor {

REGISTER_COMPONENT(ShopPresenter);

} // namespace Quor
