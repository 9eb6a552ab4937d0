/*
 * Draws a card in a scene from a frame, marks, a picture or portrait and captions, for owned
 * equipment, plain items or gacha prizes. Each refresh calls Initialize first, then sets the marks
 * its content has and hides or empties the rest, so that a reused card doesn't keep old ones.
 * GachaRefreshIcon also stores in _isEquip which caption a prize has, and BindEvent reads it every
 * frame while SetEvent is on.
 */
#include "widgets/icons/treasure_box_icon_view.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "base/numeric.h"
#include "engine/reactive/streams.h"
#include "engine/render/world/sprite_renderer.h"
#include "masterdata/queries/agents.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/items.h"
#include "protocol/schema/veyras.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/icon_parts.h"

namespace Quor {

REGISTER_COMPONENT(TreasureBoxIconView);

using LocalAppConst::EquipmentType;

void TreasureBoxIconView::Initialize() {
    if (!std::exchange(IsInitialized, true)) {
        _frameView->Initialize();
        _categoryView->Initialize();
        _starView->Initialize();
    }
}

void TreasureBoxIconView::RefreshIcon(const Shared<Server::Models::UserEquipment>& userEquipment, bool isElement) {
    Initialize();
    const Server::Models::UserEquipment& piece = *userEquipment;
    const auto type = static_cast<EquipmentType>(piece.EquipmentType);
    _frameView->SetRarity(WrapToInt(piece.RarityRank));
    ShowEquipmentMarks(type, WrapToInt(piece.RarityRank), WrapToInt(piece.Level));
    ShowPicture(WrapToInt(piece.EquipmentId));

    const Attribute element = static_cast<LocalAppConst::AttributeType>(piece.Attribute);
    // The element shows for weapons alone, and only on request.
    ShowElement(isElement && type == EquipmentType::Weapon ? element : std::nullopt);
}

void TreasureBoxIconView::RefreshIcon(const MasterData::Item& item) {
    Initialize();
    _frameView->SetRarity(item.Rarity());
    HideEquipmentMarks();
    // Must follow HideEquipmentMarks, which hides the stars too.
    _starView->SetRarity(item.Rarity());
    ShowPicture(item.Id());
    ShowElement(std::nullopt);
}

void TreasureBoxIconView::GachaRefreshIcon(const MasterData::Equipment& equipment, const MasterData::Item& item,
                                           int itemCount, Attribute attribute) {
    Initialize();
    _isEquip = equipment.IsValid();
    _frameView->SetRarity(item.Rarity(), /*isItem=*/!_isEquip);
    ShowElement(attribute);
    if (_isEquip) {
        ShowEquipmentMarks(equipment.Type(), item.Rarity(), /*level=*/1);
    } else {
        HideEquipmentMarks();
    }

    // Leaves before ShowPicture, which would switch the item's picture on; an agent's card also
    // gets no count.
    if (item.Category() == LocalAppConst::ItemCategory::VeyraId) {
        PreparePortrait(MasterUtility::GetVeyra(item.Value1()));
        return;
    }
    ShowPicture(item.Id());
    if (!_isEquip) {
        _itemText->Text = TextManager::Format("item_count_format", itemCount);
    }
}

void TreasureBoxIconView::SetEvent(bool isActive) {
    // Ending the old subscription first means that switching it on twice still runs BindEvent once
    // per frame.
    _restoring.Dispose();
    if (isActive) {
        _restoring = Streams::EveryFrame().Subscribe(this, [this] { BindEvent(); });
    }
}

void TreasureBoxIconView::InitFrameColor() {
    _frameView->InitFrameColor();
}

// White also restores full opacity, so a caption faded to 0.3 is back at 1. The picture gets its
// colour back but is not activated, so an agent's card, whose item picture is hidden, stays
// without it.
void TreasureBoxIconView::BindEvent() {
    if (_isEquip) {
        _categoryView->SetTargetActive();
        _starView->ShowStar();
    }
    const Ref<TextRenderer> caption = _isEquip ? _levelText : _itemText;
    caption->GetNode()->SetActive(true);
    caption->Color = Color::White;
    _equipIcon->Color = Color::White;
}

void TreasureBoxIconView::ShowEquipmentMarks(EquipmentType type, int rarity, int level) {
    _categoryView->SetTargetActive();
    _categoryView->SetEquipmentType(type);
    _starView->SetRarity(rarity);
    _levelText->Text = Format("Lv.{0}", level);
    _itemText->Text.clear();
}

void TreasureBoxIconView::HideEquipmentMarks() {
    _categoryView->SetTargetEnable(false);
    _starView->HideStar();
    _levelText->Text.clear();
    _itemText->Text.clear();
}

void TreasureBoxIconView::ShowElement(Attribute attribute) {
    _elementIconView->GetNode()->SetActive(attribute.has_value());
    if (attribute) {
        // An attribute beyond the list falls back to the first picture: with five pictures, 5 and
        // above give index 0. The list must hold at least one, as at() throws otherwise.
        const auto index = static_cast<std::size_t>(*attribute);
        _elementIconView->Picture = _elements.at(index < _elements.size() ? index : 0);
    }
}

void TreasureBoxIconView::ShowPicture(int itemId) {
    _charaIcon->GetNode()->SetActive(false);
    _equipIcon->GetNode()->SetActive(true);
    GameManager::IconLoader().LoadItemIcon(_equipIcon, itemId);
}

// Loads the portrait while both pictures are hidden. An agent missing from the tables loads
// nothing, and the card stays without either.
void TreasureBoxIconView::PreparePortrait(const MasterData::Veyra& veyra) {
    _charaIcon->GetNode()->SetActive(false);
    _equipIcon->GetNode()->SetActive(false);
    if (veyra.IsValid()) {
        GameManager::IconLoader().LoadCharaIcon(_charaIcon, veyra.Icon());
    }
}

} // namespace Quor
