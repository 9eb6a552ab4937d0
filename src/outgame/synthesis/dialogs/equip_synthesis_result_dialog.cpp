/*
 * Plays the reveal of a finished synthesis or element change. SetParameters chooses one of three
 * stages, which fill the material icons, the result and, where a piece results, the status area.
 * OnOpen starts the timeline, whose signals then bring in the rarity effect, the name and the
 * status. A tap during the timeline jumps to its end and a later one dismisses; OnHide puts away
 * what was shown, ready for another opening.
 */
#include "outgame/synthesis/dialogs/equip_synthesis_result_dialog.h"

#include "engine/animation/timeline_player.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/weapons.h"
#include "outgame/synthesis/dialogs/synthesis_status_panel.h"
#include "protocol/schema/equipments.h"
#include "rules/equipment_extensions.h"
#include "rules/text/text_manager.h"
#include "sound/sound_manager.h"
#include "widgets/icons/treasure_box_icon_view.h"

#include <array>

namespace Quor {

REGISTER_COMPONENT(EquipSynthesisResultDialogView);

namespace {

using SoundDefine::SEType;
namespace Rarity = LocalAppConst::Rarity;

// Indexed by RarityPlace, so the order must follow the ranks from NoCommon up to Legend, as must
// that of _rarityEffects.
constexpr std::array RaritySounds{SEType::QuorSeEquipment01, SEType::QuorSeEquipment02, SEType::QuorSeEquipment03,
                                  SEType::QuorSeEquipment04};

void ShowItem(TreasureBoxIconView& icon, const Server::Models::ItemObject& stack) {
    icon.GachaRefreshIcon({}, MasterUtility::GetItem(stack.ItemId), stack.ItemCount);
}

} // namespace

void EquipSynthesisResultDialogView::Initialize() {
    OnClickButton().Subscribe(this, [this] { OnClick(); });
    // The names have to match the signals in the timeline, or the step behind them does not run.
    _director->OnSignal("ShowSynthesisEffect").Subscribe(this, [this] { ShowSynthesisEffect(); });
    _director->OnSignal("ShowEquipName").Subscribe(this, [this] { ShowEquipName(); });
    _director->OnSignal("ShowStatus").Subscribe(this, [this] { ShowStatus(); });
}

void EquipSynthesisResultDialogView::SetParameters(Shared<EquipSynthesisResultDialogParameter> param) {
    // The order matters: an element change is ruled out first, and only then does a used piece
    // tell a gear synthesis from an item one. The stages read _param, so it must be set before
    // this runs.
    if (!param->IsSynthesis) {
        SetChangeAttributeStage();
    } else if (param->UsedSynthesisEquip) {
        SetEquipSynthesisStage();
    } else {
        SetItemSynthesisStage();
    }
}

void EquipSynthesisResultDialogView::SetEquipSynthesisStage() {
    for (std::size_t place = 0; const auto& piece : _param->MaterialEquipDataList) {
        ShowMaterial(place++)->RefreshIcon(piece, /*isElement=*/true);
    }
    SetResultPiece(_param->SynthesizedEquip);
    _statusArea->SetSynthesis(*_param->UsedSynthesisEquip, *_param->SynthesizedEquip);
}

void EquipSynthesisResultDialogView::SetItemSynthesisStage() {
    for (std::size_t place = 0; const Server::Models::ItemObject& material : _param->UsedItemList) {
        ShowItem(*ShowMaterial(place++), material);
    }
    if (const auto piece = _param->SynthesizedEquip) {
        SetResultPiece(piece);
        _statusArea->SetNewPiece(*piece);
    } else {
        // Without a new piece the product is an item, and the returned list must hold at least
        // one. The status area is left unfilled here.
        const Server::Models::ItemObject& product = *_param->ReturnItemList.front();
        ShowItem(*_synthesisResultIcon, product);
        _equipNameText->SetText(TextManager::Get(MasterUtility::GetItem(product.ItemId).Name()));
    }
}

void EquipSynthesisResultDialogView::SetChangeAttributeStage() {
    // The first place shows the piece as it was, the second the stone spent on it.
    ShowMaterial(0)->RefreshIcon(_param->BeforeAttributeEquip, /*isElement=*/true);
    ShowMaterial(1)->RefreshIcon(_param->ChangeAttributeItem);
    SetResultPiece(_param->ChangeAttributeEquip);
    _statusArea->SetAttributeChange(*_param->BeforeAttributeEquip, *_param->ChangeAttributeEquip);
}

Ref<TreasureBoxIconView> EquipSynthesisResultDialogView::ShowMaterial(std::size_t place) {
    // The checked access comes first and throws for a place without an icon, which makes the plain
    // index below valid.
    _materialIcons.at(place)->GetNode()->SetActive(true);
    return _materialIcons[place];
}

void EquipSynthesisResultDialogView::SetResultPiece(const EquipSynthesisResultDialogParameter::Piece& piece) {
    _synthesisResultIcon->RefreshIcon(piece, /*isElement=*/true);
    _equipNameText->SetText(
        EquipmentExtensions::GetName(MasterUtility::GetEquipment(static_cast<int>(piece->EquipmentId))));
}

Task<> EquipSynthesisResultDialogView::OnOpen() {
    // Both flags are set before the timeline starts, so a tap while the dialog is still opening
    // already counts as a skip.
    _isPlayingEffect = true;
    _isSkip = false;
    _director->Play();
    co_await QuorDialogViewBase::OnOpen();
    SoundManager::Instance()->SE()->Play(SEType::QuorSeEquipmentStart);
}

void EquipSynthesisResultDialogView::OnClick() {
    // Reads and clears the flag in one step, so the first tap skips and the next dismisses. The
    // skip is noted before the jump so that ShowStatus can pass it on.
    if (std::exchange(_isPlayingEffect, false)) {
        _isSkip = true;
        _director->SetTime(_director->Duration());
    } else {
        _onDismiss.Send();
    }
}

void EquipSynthesisResultDialogView::ShowSynthesisEffect() {
    if (const auto place = RarityPlace()) {
        _rarityEffects.at(*place)->SetActive(true);
    }
}

void EquipSynthesisResultDialogView::ShowEquipName() {
    _equipNameRoot->SetActive(true);
}

void EquipSynthesisResultDialogView::ShowStatus() {
    // From here a tap dismisses the dialog, even if the status area is still animating.
    _isPlayingEffect = false;
    // Stopping has to come before the rarity sound, which it would otherwise cut off.
    SoundManager::Instance()->SE()->Stop();
    if (const auto place = RarityPlace()) {
        SoundManager::Instance()->SE()->Play(RaritySounds.at(*place));
    }
    _statusArea->Play(_isSkip);
}

std::optional<std::size_t> EquipSynthesisResultDialogView::RarityPlace() const {
    const std::int64_t rarity = _param->SynthesizedEquip ? _param->SynthesizedEquip->RarityRank : Rarity::None;
    // Ranks outside the range have no effect or sound. The check also keeps the subtraction from
    // going below zero and turning into a huge index; NoCommon itself gives 0.
    if (rarity < Rarity::NoCommon || rarity > Rarity::Legend) {
        return std::nullopt;
    }
    return rarity - Rarity::NoCommon;
}

void EquipSynthesisResultDialogView::OnHide() {
    // ShowMaterial only turns icons on, so a later result with fewer materials would otherwise
    // still show these.
    for (const Ref<TreasureBoxIconView>& icon : _materialIcons) {
        icon->GetNode()->SetActive(false);
    }
    for (const Ref<Node>& effect : _rarityEffects) {
        effect->SetActive(false);
    }
    _equipNameRoot->SetActive(false);
    _statusArea->Clear();
}

} // namespace Quor
