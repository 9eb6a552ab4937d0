#pragma once

#include "engine/engine.h"
#include "rules/campaign_utility.h"

namespace Quor {

class Text;

/// The gold price that a screen has put before the player, so that no tap is charged more than it showed.
class ShownGoldPrice {
public:
    explicit ShownGoldPrice(CampaignUtility::TargetQuestType target) : _target(target) {}

    /// Less campaigns, and in red when the player is short of it.
    void Show(int fullPrice, Text& text, Node& campaignBadge);
    bool HasDiscountEnded() const { return _isCampaignGold && Price() >= _fullPrice; }

private:
    int Price() const { return CampaignUtility::GetCalcGoldValue(_target, _fullPrice); }

    CampaignUtility::TargetQuestType _target;
    int _fullPrice = 0;
    bool _isCampaignGold = false;
};

} // namespace Quor
