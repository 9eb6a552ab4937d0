#include "widgets/dialogs/common_bonus_dialog.h"

#include "app/assets/background_sprite_loader.h"
#include "app/dialogs/custom_dialog.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/layout_groups.h"
#include "engine/ui/layout/rect_transform.h"
#include "masterdata/queries/agents.h"
#include "masterdata/queries/items.h"
#include "masterdata/queries/weapons.h"
#include "protocol/reward_columns.h"
#include "protocol/schema/equipments.h"
#include "protocol/schema/purchase_bonus_campaigns.h"
#include "protocol/schema/veyras.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/chara_icon_view.h"
#include "widgets/icons/equip_icon_view.h"
#include "widgets/icons/item_icon_view.h"

namespace Quor {
namespace {

constexpr Vector2 TipOffset{0, 200};

} // namespace

REGISTER_COMPONENT(CommonBonusDialogView);

Shared<CommonBonusDialogParameter> CommonBonusDialogParameter::For(const MasterData::PurchaseBonusCampaign& bonus,
                                                                   std::string_view messageKey) {
    return Share(CommonBonusDialogParameter{
        .TitleText = TextManager::Get(bonus.DialogTitleText()),
        .MessageText = TextManager::Get(messageKey),
        .ButtonText = TextManager::Get("purchase_footer_button_text"),
        .ItemObjects = RewardColumns(bonus),
    });
}

Task<> CommonBonusDialogView::Show(Shared<Parameter> param) {
    return CustomDialog<CommonBonusDialogView>::Show(
        param, [](const CommonBonusDialogView& view) { return view.OnClickClose().Merge(view.OnClickFooterButton()); });
}

Stream<> CommonBonusDialogView::OnClickFooterButton() const {
    return _footerButton->OnClick();
}

void CommonBonusDialogView::Initialize() {
    _templateWidth = _background->LengthAlong(Axis::X);
    _templateHeight = _background->LengthAlong(Axis::Y);
    _templatePadding = _layoutGroup->Padding();
    OnClickFooterButton().Subscribe(this, [this] { _param->ButtonCallBack(); });
}

void CommonBonusDialogView::SetParameters(Shared<Parameter> param) {
    _titleText->SetText(param->TitleText);
    _messageText->SetText(param->MessageText);
    _buttonText->SetText(param->ButtonText);
    _footerButton->GetNode()->SetActive(param->ButtonCallBack != nullptr);
    SetBanner(param->BannerKey);
    SetFrame(param->DialogSize, param->LayOutValue);
    for (const auto& reward : param->ItemObjects) {
        CreateItemIcon(*reward);
    }
}

void CommonBonusDialogView::SetBanner(const std::string& key) {
    _bannerImage->GetNode()->SetActive(!key.empty());
    if (!key.empty()) {
        GameManager::BgLoader().GetBackgroundByResourceImages(_bannerImage, key);
    }
}

void CommonBonusDialogView::SetFrame(Vector2 size, Edges padding) {
    const bool isSized = size != Vector2();
    _background->SetLength(Axis::X, isSized ? Length{size.x} : _templateWidth);
    _background->SetLength(Axis::Y, isSized ? Length{size.y} : _templateHeight);
    _layoutGroup->SetPadding(padding != Edges() ? padding : _templatePadding);
}

template <class Icon>
Ref<Icon> CommonBonusDialogView::AddIcon(Ref<Icon> original) {
    const Ref<Icon> icon = CloneWhileOpen(original, _layoutGroup->GetNode());
    icon->GetNode()->SetActive(true);
    return icon;
}

void CommonBonusDialogView::ExplainOn(Stream<> clicks, Ref<Component> icon, const MasterData::Item& item) {
    clicks.Subscribe(icon, [this, icon, text = ItemExtensions::GetTip(item.Id())] {
        _balloonTip->Show(text, icon->GetNode()->Position(), TipOffset, BalloonTipView::TailPosition::Right,
                          /*isBottom=*/true);
    });
}

void CommonBonusDialogView::CreateItemIcon(const Models::ItemObject& reward) {
    namespace Category = LocalAppConst::ItemCategory;
    const MasterData::Item item = MasterUtility::GetItem(reward.ItemId);
    if (item.Category() == Category::EquipmentId) {
        if (const auto equipment = MasterUtility::GetEquipment(item.Id()); equipment.IsValid()) {
            const auto icon = AddIcon(_equipIconOrigin);
            icon->RefreshIcon(item, equipment, /*level=*/1, /*isViewStar=*/false, /*isViewMaxLevel=*/false,
                              /*isShowLevel=*/true, /*itemCount=*/0, /*useItemIcon=*/false,
                              static_cast<LocalAppConst::AttributeType>(reward.ItemAttribute));
            icon->InteractableIconButton(true);
            ExplainOn(icon->OnClickEquipIconButton(), icon, item);
        }
    } else if (item.Category() == Category::VeyraId) {
        if (const auto veyra = MasterUtility::GetVeyra(item.Value1()); veyra.IsValid()) {
            const auto icon = AddIcon(_charaIconOrigin);
            icon->RefreshIcon(veyra);
            ExplainOn(icon->OnClickCharaIconButton(), icon, item);
        }
    } else if (item.IsValid()) {
        const auto icon = AddIcon(_itemIconOrigin);
        icon->RefreshIcon(item.Id(), reward.ItemCount);
        icon->InteractableIconButton(true);
        ExplainOn(icon->OnClickItemIconButton(), icon, item);
    }
}

} // namespace Quor
