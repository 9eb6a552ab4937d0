#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "base/shared_list.h"
#include "outgame/equipment/equip_filter.h"
#include "protocol/models/fwd.h"

namespace Quor {

class Button;
class Text;
class Toggle;
class Workspace;
class WorkshopGrid;

/// The workshop reaches the server only through these callbacks. They give null or false after a failure.
struct EquipSynthesisDialogParameter : DialogParameterBase {
    using Piece = Shared<Server::Models::UserEquipment>;

    EquipSortType SortType = EquipSortType::Kind;
    std::function<Task<Shared<Server::Models::ComposeEquipmentResponse>>(Piece, Piece, Piece)> OnSynthesisEquip;
    std::function<Task<bool>(int userVeyraId, int userEquipmentId)> OnTakeOffEquipment;
    std::function<Task<bool>(SharedList<Piece>)> OnDisassembleEquip;
    /// Called as the workshop closes.
    std::function<void()> SetVeyraStatus;
    /// False opens it on the synthesis of items, without tabs.
    bool IsEquipSynthesis = true;
    std::function<Task<Shared<Server::Models::ReceiveTimeBonusResponse>>(int recipeId, int count)> OnSynthesisItem;
    std::function<Task<Shared<Server::Models::ComposeAttributeResponse>>(int userEquipmentId, int itemId,
                                                                         int attribute)>
        OnSynthesisAttribute;
};

/// The workshop: a frame around one workspace at a time. The three for gear share a grid and a strip of tabs.
class EquipSynthesisDialogView final : public QuorDialogViewBase<EquipSynthesisDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/synthesis/equip_synthesis_dialog";

private:
    struct Tab {
        Ref<Toggle> TabToggle;
        Ref<Workspace> Content;
        RECORD(TabToggle, Content)
    };

    void Initialize() override;
    void SetParameters(Shared<EquipSynthesisDialogParameter> param) override;
    Task<> OnClose() override;
    void Show(Ref<Workspace> workspace);

    /// It opens on the first.
    std::vector<Tab> _tabs;
    Ref<Node> _equipContent;
    Ref<Workspace> _itemContent;
    Ref<WorkshopGrid> _grid;
    Ref<Text> _titleText;
    Ref<Button> _tipsButton;
    FIELDS(_tabs, _equipContent, _itemContent, _grid, _titleText, _tipsButton)

    Ref<Workspace> _current;
};

} // namespace Quor
