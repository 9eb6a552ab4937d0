#pragma once

#include "base/disposable.h"
#include "engine/engine.h"
#include "rules/campaign_utility.h"

#include <string>

namespace Quor {
class CanvasGroup;
class QuorDialogView;
} // namespace Quor

/// What the screens of the tabs ask of the shell around them.
namespace Quor::ShellLinks {

/// Keeps the back key, header, footer and paging off, and with them a dialog's content.
Disposable BlockInput(Ref<CanvasGroup> content = {});

/// What ends a dialog: true for its deciding button, and false for any other or for a jump to a tab.
Stream<bool> OnDecisionOrScroll(const QuorDialogView& dialog);

/// Says that the crystals are short, or those that were bought. True when the player wants more, and they are on sale.
Task<bool> AskForCrystals(bool isPaidOnly = false);

/// These two say that the currency is short, and on yes move to its section of the shop.
Task<bool> OfferGoldShop(std::string messageKey);
Task<bool> OfferCrystalShop();

/// Says that the discount which the screen showed has ended.
Task<> ShowCampaignFinish(CampaignUtility::CampaignType campaignType);

} // namespace Quor::ShellLinks
