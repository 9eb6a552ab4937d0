#pragma once

#include "base/shared_list.h"
#include "engine/engine.h"
#include "protocol/models/fwd.h"
#include "protocol/schema/fwd.h"

namespace Quor {

class Image;
class RewardIconsView;
class Text;

/// One day of an event's login card. Its template is "ui/widgets/event_login_day".
class EventLoginBonusContentView final : public Component {
public:
    /// Seconds for which each step of the stamping is shown.
    static constexpr double DelayEffet = 1;

    EventLoginBonusContentView();

    /// A copy, shown.
    Ref<EventLoginBonusContentView> CloneEventLoginPanel(Ref<Node> parent);
    /// Fills a new copy. `name` is the text key of the card's name.
    void SetDate(const MasterData::EventLoginBonusReward& reward, const std::string& name, bool isGet, bool next);
    /// By the key name of a resource image.
    void SetPanelImage(const std::string& name);

    /// These two put their mark on, and leave time to see it.
    Task<> GetStamp();
    Task<> NextStamp();

    SharedList<Shared<Models::ItemObject>> ItemObjectList = SharedList<Shared<Models::ItemObject>>::Empty();
    int EventLoginBonusesRewardId = 0;

private:
    Task<> Stamp(Ref<Node> mark);

    Ref<RewardIconsView> _itemIconParent;
    Ref<Text> _headerText;
    Ref<Node> _getStanpObject;
    Ref<Node> _nextObject;
    Ref<Image> _panelImage;
    FIELDS(_itemIconParent, _headerText, _getStanpObject, _nextObject, _panelImage)
};

} // namespace Quor
