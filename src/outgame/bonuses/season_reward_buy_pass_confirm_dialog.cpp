#include "outgame/bonuses/season_reward_buy_pass_confirm_dialog.h"

namespace Quor {

REGISTER_COMPONENT(SeasonRewardBuyPassConfirmDialogView);

} // namespace Quor
