#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "base/shared_list.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/items.h"

namespace Quor {

class SynthesisStatusPanel;
class Text;
class TreasureBoxIconView;

/// One of three results: a change of element unless `IsSynthesis`, else of gear if a piece was used, else of a recipe.
struct EquipSynthesisResultDialogParameter : DialogParameterBase {
    using Piece = Shared<Server::Models::UserEquipment>;

    bool IsSynthesis = true;
    /// Null when a recipe made something else.
    Piece SynthesizedEquip;
    /// The material whose values count as the old ones.
    Piece UsedSynthesisEquip;
    SharedList<Piece> MaterialEquipDataList;
    /// After a recipe, the first is its product.
    SharedList<Shared<Server::Models::ItemObject>> ReturnItemList;
    std::vector<Server::Models::ItemObject> UsedItemList;
    Piece BeforeAttributeEquip;
    Piece ChangeAttributeEquip;
    MasterData::Item ChangeAttributeItem;
};

/// Forges the materials into the result on a stage, and then tells what has changed.
class EquipSynthesisResultDialogView final : public QuorDialogViewBase<EquipSynthesisResultDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/synthesis/equip_synthesis_result_dialog";

    /// A click after the production. One during it only skips to its end.
    Stream<> OnDismiss() const { return _onDismiss; }

private:
    void Initialize() override;
    void SetParameters(Shared<EquipSynthesisResultDialogParameter> param) override;
    Task<> OnOpen() override;
    void OnHide() override;
    void OnClick();

    void SetEquipSynthesisStage();
    void SetItemSynthesisStage();
    void SetChangeAttributeStage();
    Ref<TreasureBoxIconView> ShowMaterial(std::size_t place);
    void SetResultPiece(const EquipSynthesisResultDialogParameter::Piece& piece);

    // The timeline's cues.
    void ShowSynthesisEffect();
    void ShowEquipName();
    void ShowStatus();
    /// The result's place in the lists of effects and sounds. Common gear and other results have none.
    std::optional<std::size_t> RarityPlace() const;

    Ref<TimelinePlayer> _director;
    std::vector<Ref<TreasureBoxIconView>> _materialIcons;
    Ref<TreasureBoxIconView> _synthesisResultIcon;
    /// From uncommon to legendary.
    std::vector<Ref<Node>> _rarityEffects;
    Ref<Node> _equipNameRoot;
    Ref<Text> _equipNameText;
    Ref<SynthesisStatusPanel> _statusArea;
    FIELDS(_director, _materialIcons, _synthesisResultIcon, _rarityEffects, _equipNameRoot, _equipNameText, _statusArea)

    Subject<> _onDismiss;
    bool _isPlayingEffect = false;
    bool _isSkip = false;
};

} // namespace Quor
