#include "widgets/dialogs/shop_buy_finish_dialog.h"

#include "engine/ui/graphics/text.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"

namespace Quor {

REGISTER_COMPONENT(ShopBuyFinishDialogView);

void ShopBuyFinishDialogView::SetParameters(Shared<ShopBuyFinishDialogParameter> param) {
    _messageText->SetText(param->Message);
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeBatRouletteAbilityGet);
}

} // namespace Quor
