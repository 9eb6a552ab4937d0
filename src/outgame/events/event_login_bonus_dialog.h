#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/models/fwd.h"

namespace Quor {

class EventBannerView;
class EventLoginBonusContentView;
class Text;

struct EventLoginBonusDialogParameter : DialogParameterBase {};

/// An event's login card from today onward. It asks to be closed by itself, and closing stamps the day and shows
/// what the server gave for it.
class EventLoginBonusDialogView final : public QuorDialogViewBase<EventLoginBonusDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/events/event_login_bonus_dialog";

    /// Finishes when the card has been on show for long enough.
    Task<> WaitToClose() const { return _onShow; }

private:
    void SetParameters(Shared<Parameter> param) override;
    Task<> OnOpen() override;
    Task<> OnClose() override;

    void AddCard(const Models::UserEventLoginBonus& record);
    Task<> Linger();
    Task<> CloseTask();
    Ref<EventLoginBonusContentView> GetRecievePanel(const Models::UserEventLoginBonus& record, bool isNext) const;

    Ref<EventBannerView> _banner;
    Ref<Text> _eventTimeText;
    Ref<EventLoginBonusContentView> _eventLoginPanelOrign;
    Ref<Node> _eventLoginPanelParent;
    FIELDS(_banner, _eventTimeText, _eventLoginPanelOrign, _eventLoginPanelParent)

    std::vector<Ref<EventLoginBonusContentView>> _eventLoginPanelList;
    Task<> _onShow;
};

} // namespace Quor
