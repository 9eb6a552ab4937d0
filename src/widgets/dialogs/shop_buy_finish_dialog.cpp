/*
 * Fills the purchase result dialog, where IsOverLimit alone picks the title, the mark and the
 * sound.
 */
#include "widgets/dialogs/shop_buy_finish_dialog.h"

#include "engine/ui/graphics/text.h"
#include "sound/channel_players.h"
#include "sound/sound_manager.h"

namespace Quor {

REGISTER_COMPONENT(ShopBuyFinishDialogView);

void ShopBuyFinishDialogView::SetParameters(Shared<ShopBuyFinishDialogParameter> param) {
    using enum SoundDefine::SEType;
    _titleText->SetKey(param->IsOverLimit ? "PurchaseLimitTitle" : "BuyFinishTitle");
    _messageText->SetText(param->Message);
    // The two marks are set as opposites, so exactly one shows even if the view was last used for
    // the other case.
    _doneMark->SetActive(!param->IsOverLimit);
    _limitMark->SetActive(param->IsOverLimit);
    SoundManager::Instance()->SE()->Play(param->IsOverLimit ? Ng : QuorSeBatRouletteAbilityGet);
}

} // namespace Quor
