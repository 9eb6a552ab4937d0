#pragma once

#include "app/network/network_model_base.h"
#include "engine/engine.h"
#include "framework/core/initialization_guard.h"
#include "outgame/equipment/equip_filter.h"
#include "protocol/models/fwd.h"

#include <map>

namespace Quor {

class EquipIconView;
struct CharaDetailDialogParameter;
struct EquipDetailDialogParameter;

/// The agent that the gear tab shows, what the tab's buttons lead to, and every server call about equipment and agents.
class EquipModel final : public NetworkModelBase {
public:
    using EquipmentType = LocalAppConst::EquipmentType;
    using EquipSortType = Quor::EquipSortType;
    using Piece = Shared<Models::UserEquipment>;

    /// The master ids of the party's agents; 0 for an empty place.
    struct Deck {
        static Deck Stored();
        /// 1 for the leader, 2 for the sub and 0 for anyone else.
        int PlaceOf(int veyraId) const { return veyraId == Leader ? 1 : veyraId == Sub ? 2 : 0; }
        bool IsFull() const { return Leader != 0 && Sub != 0; }

        int Leader = 0;
        int Sub = 0;
    };

    /// The grid shows one icon more than its limit, and raises the limit in steps as the player scrolls.
    static constexpr int DefaultMaxViewIcon = 49;
    static constexpr int AddMaxViewIcon = 50;
    static constexpr float DefaultEquipUpdateDelay = 0.5F;

    // The shown agent: equip_model.cpp.

    void Initialize() override;
    int VeyraId() const { return _veyraId; }
    /// Shows that agent, with its slots, and sends `OnChangeChara`.
    void SetEquipVeyra(int veyraId);
    /// Publishes the shown agent's values anew.
    void SetVeyraStatus();
    const Deck& DeckParam() const { return _deckParam; }
    void UpdateDeckParam() { _deckParam = Deck::Stored(); }
    void OnClickLeaderSubSwapButton();
    /// The icon becomes the type's next slot.
    void InitSetEquipIcon(EquipmentType type, Ref<EquipIconView> icon);
    void RefreshVeyraEquipIcon();

    // Server calls: equip_model_requests.cpp. They give 0 or the result code, or else the reply or null.

    Task<int> RequestReinforceVeyra(int userVeyraId);
    Task<int> RequestPurchaseVeyra(int veyraId);
    Task<int> RequestGetUserVeyraList();
    /// Naming the agent and slot where the piece sits takes it off.
    Task<int> RequestSetEquipment(int userVeyraId, int userEquipmentId, int slotNumber);
    Task<int> RequestSetMultiEquipment(int userVeyraId, std::vector<int> userEquipmentIds);
    Task<int> RequestReinforceEquipment(int userEquipmentId);
    /// Also shows what the pieces gave.
    Task<int> RequestEquipmentDisassemble(SharedList<Piece> disassembleList);
    Task<Shared<Models::ComposeEquipmentResponse>> ComposeEquipment(Piece first, Piece second, Piece third);
    Task<Shared<Models::ComposeAttributeResponse>> RequestComposeAttribute(int userEquipmentId, int itemId,
                                                                           int attribute);
    Task<Shared<Models::ReceiveTimeBonusResponse>> ComposeItem(int recipeId, int count);
    /// Waits until no other call is running.
    Task<int> AppGetServerTimePost();

    Task<bool> ReinforceVeyra(int userVeyraId) { return Succeeds(RequestReinforceVeyra(userVeyraId)); }
    Task<bool> PurchaseVeyra(int veyraId) { return Succeeds(RequestPurchaseVeyra(veyraId)); }
    Task<bool> GetUserVeyraList() { return Succeeds(RequestGetUserVeyraList()); }
    Task<bool> ReinforceEquipment(int userEquipmentId) { return Succeeds(RequestReinforceEquipment(userEquipmentId)); }
    Task<bool> ComposeDisassemble(SharedList<Piece> pieces) { return Succeeds(RequestEquipmentDisassemble(pieces)); }
    Task<bool> GetAppGetServerTime() { return Succeeds(AppGetServerTimePost()); }

    /// Whether an event that the home tab shows is no longer running. False while another check is under way.
    Task<bool> IsLeavingEvent();

    // Wearing and arranging equipment: equip_model_flows.cpp.

    Task<> OnClickEquipIcon(int userEquipmentId);
    /// Puts the piece on that agent, or takes it off if it is there already. False when cancelled or refused.
    Task<bool> SetSelectEquipmentSlot(int userVeyraId, int userEquipmentId);
    /// During the first-play tutorial, hands the sub agent the weapon that the tutorial counts on.
    Task<> RequestTutorialEquip();
    Task<> ShowAutoEquipDialog();
    Task<bool> AutoEquip();
    static EquipSortType GetEquipSortType();
    Task<> ShowEquipSortDialog();

    // The agent dialogs: equip_model_agents.cpp.

    /// Opens on that agent, or for 0 on the shown one.
    Task<> OnClickChangeChara(int selectId);
    /// The action gets the agent's id after a grade-up.
    Task<> ShowGradeUpDialog(std::function<void(int veyraId)> gradeUpIconAction = {});

    // The workshop: equip_model_workshop.cpp.

    /// Opens on the synthesis of equipment, or else of items.
    Task<> OnClickSynthesize(bool isEquipSynthesis, std::function<void()> closeAction = {});

    Property<int> SetVeyraId;
    Property<std::int64_t> GradeCount;
    Property<std::string> EquipmentVeyraName;
    Property<int> HpCount;
    Property<int> AttackCount;

    /// These two send the shown agent's id.
    Subject<int> OnChangeChara;
    Subject<int> OnChangeEquip;
    Subject<> OnOpenCharaDetailDialog;
    Subject<> OnCloseCharaDetailDialog;
    Subject<> OnChangeSort;
    Subject<> ClosedEquipSyntesisDialogObservable;

    EquipFilter Filter;
    int MaxViewIcon = DefaultMaxViewIcon;
    float EquipUpdateDelay = DefaultEquipUpdateDelay;

private:
    static Task<bool> Succeeds(Task<int> request);
    /// After a change to what the shown agent wears.
    void RefreshEquipment();
    void SetIconView(Ref<EquipIconView> icon, const Piece& piece);
    void OnClickCharaDetailDialogButton(const CharaDetailDialogParameter& parameter, bool isDecision);
    Task<> OnClickEquipDetailDialogButton(Shared<EquipDetailDialogParameter> parameter, bool isDecision);
    /// 0 when the player cancels.
    Task<int> GetSelectSetSlotNumber(int userVeyraId, int userEquipmentId);

    InitializationGuard _initializing;
    int _veyraId = 0;
    Deck _deckParam;
    /// In slot order. An icon is active exactly when its slot holds a piece.
    std::map<EquipmentType, std::vector<Ref<EquipIconView>>> _equipIconListDict;
    bool _eventChackApi = false;
};

} // namespace Quor
