/*
 * Fills a bonus dialog from its parameter and falls back on the template's own frame where the
 * parameter gives none. `Initialize` has to run before `SetParameters`, because it measures the
 * size and padding that `SetFrame` restores. A footer click both runs the parameter's callback and
 * ends `Show`, while the close button only ends it.
 */
#include "widgets/dialogs/common_bonus_dialog.h"

#include "app/assets/background_sprite_loader.h"
#include "app/dialogs/custom_dialog.h"
#include "app/game_manager.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "engine/ui/layout/layout_groups.h"
#include "engine/ui/layout/rect_transform.h"
#include "protocol/reward_columns.h"
#include "protocol/schema/purchase_bonus_campaigns.h"
#include "rules/queries/texts.h"
#include "rules/text/text_manager.h"
#include "widgets/icons/reward_icons_view.h"

namespace Quor {

REGISTER_COMPONENT(CommonBonusDialogView);

Shared<CommonBonusDialogParameter> CommonBonusDialogParameter::For(const MasterData::PurchaseBonusCampaign& bonus,
                                                                   std::string_view messageKey) {
    // Banner, callback, size and padding stay unset, so the button text shows only if the caller
    // adds a callback afterwards.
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
    // Reads `_param` at the time of the click, so one subscription serves later parameters too.
    // The callback is not checked here: `SetParameters` hides the button when there is none.
    OnClickFooterButton().Subscribe(this, [this] { _param->ButtonCallBack(); });
}

void CommonBonusDialogView::SetParameters(Shared<Parameter> param) {
    _titleText->SetText(param->TitleText);
    _messageText->SetText(param->MessageText);
    _buttonText->SetText(param->ButtonText);
    _footerButton->GetNode()->SetActive(param->ButtonCallBack != nullptr);
    SetBanner(param->BannerKey);
    SetFrame(param->DialogSize, param->LayOutValue);
    _rewards->SetRewards(param->ItemObjects);
}

void CommonBonusDialogView::SetBanner(const std::string& key) {
    _bannerImage->GetNode()->SetActive(!key.empty());
    if (!key.empty()) {
        GameManager::BgLoader().GetBackgroundByResourceImages(_bannerImage, key);
    }
}

void CommonBonusDialogView::SetFrame(Vector2 size, Edges padding) {
    // Only a size with both sides zero counts as unset: {600, 0} gives a height of 0, while {0, 0}
    // puts both measured lengths back. Without that, a size set by an earlier parameter would
    // remain. Padding is decided on its own.
    const bool isSized = size != Vector2();
    _background->SetLength(Axis::X, isSized ? Length{size.x} : _templateWidth);
    _background->SetLength(Axis::Y, isSized ? Length{size.y} : _templateHeight);
    _layoutGroup->SetPadding(padding != Edges() ? padding : _templatePadding);
}

void CommonBonusDialogView::OnHide() {
    _rewards->SetRewards({});
}

} // namespace Quor
