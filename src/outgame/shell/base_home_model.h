#pragma once

#include "app/network/network_model_base.h"
#include "engine/engine.h"
#include "framework/core/initialization_guard.h"
#include "rules/campaign_utility.h"

#include <array>

namespace Quor {

class BaseHomePresenter;
class BaseHomeView;
class DragTrigger;
class FooterPresenter;
class HeaderModel;
class HomeUIPresenterBase;
struct LocalBattleSaveData;

/// Fetches the out-game's start data, starts quests, and keeps track of the tabs.
class BaseHomeModel final : public NetworkModelBase {
public:
    /// A tab, and its page from the left.
    enum class ObjectType { Shop, Equip, Home, Ability, Event };

    /// Anything out of range is the shop.
    static ObjectType GetObjectTypeByIndex(int index);
    static int GetIndexByObjectType(ObjectType type);

    BaseHomeModel();
    void Initialize() override;

    // The start data. Each gives 0 or the result code.
    Task<int> RequestGetHomeInfo();
    Task<int> RequestGetShopList();
    Task<int> RequestGetEventList();
    Task<int> RequestGetSeasonData();
    Task<int> RequestGetCampaignList();

    struct BattleOutcome {
        bool IsWin = false;
        SharedList<Shared<Server::Models::ItemObject>> Items;
    };
    /// Asks how the interrupted battle ended, which the server settles now if it has not heard of the end before.
    /// Nothing when the answer is missing. Then the title follows if the server will never give it.
    Task<std::optional<BattleOutcome>> RequestBattleOutcome();

    /// The one way from the out-game into a quest. With an interrupted battle on the device, it resumes that.
    Task<> StartBattle(MasterData::Chapter chapter);

    /// Says that a campaign has ended, and fetches the list again.
    Task<> FinishCanpaignProcess(CampaignUtility::CampaignType campaignType);

    // The tabs, in base_home_model_tabs.cpp.
    void SetBaseHomePresenter(Ref<BaseHomePresenter> presenter);
    void SetBaseObject(ObjectType type, Ref<HomeUIPresenterBase> presenter);
    void ChangeActiveBaseObject(ObjectType type, bool isFlash);
    void ChangeActiveAroundBaseContent(int index);
    /// What follows the arrival on a page.
    void ChangeActiveBaseContent(int index);
    void ChangeSideActiveBaseObject(bool isLeft);
    ObjectType GetActiveObjectType() const;
    ObjectType LastObjectType() const { return _lastObjectType; }

    void OnBeginPress();
    void OnEndDrag();
    static bool CanFlick();

    void SetActiveShopBadge();
    void SetActiveEquipBadge();
    void SetActiveEquipBadgeEvent();
    void SetEquipRebuildRootLayoute();
    void UpdateShopContent();
    Task<> TransitionShopEvent();
    /// Whether an event that the home tab shows has ended, in which case that tab is told.
    Task<bool> IslivingEvent();

private:
    struct Press {
        Vector2 Position;
        double Time;
    };

    template <class Reply, class Request>
    Task<std::optional<BattleOutcome>> EndBattle(Server::Endpoint<Reply, Request> endpoint,
                                                 Shared<LocalBattleSaveData> battle);
    /// Tells the player that the battle is over, and forgets it, unless another try may bring its outcome.
    Task<> AcceptRefusal(ApiResult response);

    Ref<BaseHomeView> _view;
    Ref<FooterPresenter> _footerPresenter;
    /// Turns pages where the pager itself gets no drags.
    Ref<DragTrigger> _swipeArea;
    FIELDS(_view, _footerPresenter, _swipeArea)

    InitializationGuard _initializing;
    Ref<HeaderModel> _headerModel;
    std::array<Ref<HomeUIPresenterBase>, 5> _baseHomePresenterDict;
    ObjectType _lastObjectType = ObjectType::Home;
    std::optional<Press> _press;
};

} // namespace Quor
