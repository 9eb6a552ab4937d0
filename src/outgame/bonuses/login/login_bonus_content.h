#pragma once

#include "app/network/network_model_base.h"
#include "engine/engine.h"
#include "protocol/schema/login_bonuses.h"
#include "widgets/balloon_tip_view.h"

#include <vector>

namespace Quor {

class Animator;

/// Asks for the day's reward. The login pays it by itself, so the card never has to.
class LoginBonusContentModel final : public NetworkModelBase {
public:
    /// 0, or the result code of the refusal.
    Task<int> GetLoginBonusItem();
};

/// One day of the login card: its rewards, and its stamp or the mark of the next day.
class LoginBonusContentView final : public Kestrel::ViewBase<> {
public:
    enum class LoginBonusPanelType { AlreadyReceived, AbleToReceive, Next, NoReceive };

    /// Seconds for each step of the stamping.
    static constexpr double DelayEffect = 1;

    static LoginBonusPanelType CheckLoginBonusType(int loginBonusDay, int maxLoginBonusDay);

    /// Takes the rows of one day. Only the first call does anything.
    void Refresh(const std::vector<MasterData::LoginBonus>& loginBonus, int maxLoginBonusDay);
    /// Shows the mark that the player's record calls for.
    void ChangePanelData();

    /// Takes the marks off, for `GetStamp` or `GetNext` to put one on.
    void InitializeStamp();
    Task<> GetStamp();
    Task<> GetNext();

private:
    void AddIcon(const MasterData::LoginBonus& reward, BalloonTipView::TailPosition tail);
    void OnclickItemIcon(int itemId, Vector3 position, BalloonTipView::TailPosition tail);
    void ChangeRightPanel(LoginBonusPanelType panelType);

    Ref<ItemIconView> _origin;
    Ref<Node> _iconContentArea;
    Ref<Text> _loginDayText;
    Ref<Text> _nextGetText;
    Ref<BalloonTipView> _balloonTip;
    Ref<Node> _getStampObject;
    Ref<Node> _nextObject;
    Ref<Animator> _stampAnimator;
    FIELDS(_origin, _iconContentArea, _loginDayText, _nextGetText, _balloonTip, _getStampObject, _nextObject,
           _stampAnimator)

    int _day = 0;
    int _maxLoginBonusDay = 0;
};

} // namespace Quor
