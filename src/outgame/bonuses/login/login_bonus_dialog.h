#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/fwd.h"

namespace Quor {

class Button;
class EventLoginBonusContentView;
class Image;
class LoginBonusContentModel;
class LoginBonusContentView;
class Text;
class Toggle;

struct LoginBonusDialogParameter : DialogParameterBase {
    /// Leaves out the days before the one just received.
    bool GetStamp = false;
};

/// The daily login card, and those of the running events. While a reward waits to be shown, it stamps the day, shows
/// the items and presses its own close button.
class LoginBonusDialogView final : public QuorDialogViewBase<LoginBonusDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/bonuses/login_bonus_dialog";

    /// Asks the server for a day that no login has paid, and shows what it gave.
    Task<> OnClickReceiveToUpdateData();

private:
    void Initialize() override;
    void SetParameters(Shared<Parameter> param) override;
    Task<> OnOpen() override;
    void OnHide() override { _loginBonusContentList.clear(); }

    void SetActiveEvent(bool isEvent);
    void CreateDailyPanels(bool isStamping);
    Task<> GetStampTask();
    void SetControlsActive(bool isActive);

    void SetEventLoginPanel();
    void AddEventCard(const Models::UserEventLoginBonus& record);
    void SetEventInfo(const MasterData::EventManagement& event);
    void CreateEventPanel(const MasterData::EventLoginBonus& card, int day);

    Ref<LoginBonusContentModel> _model;
    Ref<Button> _closeButton;
    Ref<LoginBonusContentView> _origin;
    Ref<Node> _loginBonusContentArea;
    Ref<Node> _eventLoginBonusContentArea;
    Ref<Node> _noLoginBonusItemText;
    Ref<Node> _noEventCardNote;
    Ref<ScrollView> _scroll;
    Ref<Toggle> _eventToggle;
    Ref<Node> _dailyContent;
    Ref<Node> _eventContent;
    Ref<EventLoginBonusContentView> _eventPanelOrigin;
    Ref<Image> _eventBannerImage;
    Ref<Text> _eventBannerTimeText;
    Ref<Text> _eventTitleText;
    Ref<Node> _eventTimeObject;
    Ref<Node> _toggleArea;
    FIELDS(_model, _closeButton, _origin, _loginBonusContentArea, _eventLoginBonusContentArea, _noLoginBonusItemText,
           _noEventCardNote, _scroll, _eventToggle, _dailyContent, _eventContent, _eventPanelOrigin, _eventBannerImage,
           _eventBannerTimeText, _eventTitleText, _eventTimeObject, _toggleArea)

    std::vector<Ref<LoginBonusContentView>> _loginBonusContentList;
};

} // namespace Quor
