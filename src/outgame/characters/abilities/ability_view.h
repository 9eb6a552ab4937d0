#pragma once

#include "framework/core/initialization_guard.h"
#include "widgets/balloon_tip_view.h"
#include "widgets/level_up/shown_gold_price.h"

namespace Quor {

class AbilityIconView;
class Button;

/// The grid of abilities, the price of the next reinforcement, and the roulette that shows the server's pick.
class AbilityView final : public Kestrel::ViewBase<> {
public:
    void Initialize();

    /// At most one a second, and none that would be charged more than the price shown.
    Stream<> OnClickLevelUpButton();
    Stream<> OnClickTipsButton() const;

    void CreateAbilityIcons();
    /// Takes the levels from the store. Until then the grid keeps those from before a reinforcement.
    void UpdateUserAbilities();
    void RefreshAbilityList();
    void RefreshAbilityUI(int levelUpAbilityCount);

    /// The roulette, and then the result dialog.
    Task<> ReinforceAbility(int reinforcedAbilityId);

private:
    struct AbilityContent {
        int AbilityId = 0;
        int Level = 0;
        Ref<AbilityIconView> IconView;
    };

    void OnClickAbilityIcon(const AbilityContent& content, BalloonTipView::TailPosition tailPosition);
    bool CampaignFinish();
    Routine ReinforceDirection(int reinforcedAbilityId);
    Routine RunLights(std::vector<Ref<AbilityIconView>> candidates, int winner);
    Routine Blink(Ref<AbilityIconView> icon);
    void AllLightOff();

    Ref<Node> _abilityContentArea;
    Ref<AbilityIconView> _abilityIconOrigin;
    Ref<BalloonTipView> _balloonTip;
    Vector2 _balloonRelativePosition;
    Ref<Text> _levelUpAbilityCountText;
    Ref<Button> _levelUpButton;
    Ref<Node> _goldCountObject;
    Ref<Text> _goldCountText;
    Ref<Node> _goldCampaignText;
    Ref<Node> _effectFilter;
    Ref<Button> _skipButton;
    Ref<Button> _tipsButton;
    FIELDS(_abilityContentArea, _abilityIconOrigin, _balloonTip, _balloonRelativePosition, _levelUpAbilityCountText,
           _levelUpButton, _goldCountObject, _goldCountText, _goldCampaignText, _effectFilter, _skipButton, _tipsButton)

    InitializationGuard _initializing;
    std::vector<AbilityContent> _abilityContentList;
    int _abilityCount = 0;
    ShownGoldPrice _requireGold{CampaignUtility::TargetQuestType::AbilityEnhancement};
    bool _isSkip = false;
};

} // namespace Quor
