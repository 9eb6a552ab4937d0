#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "engine/ui/layout/layout_types.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/fwd.h"

#include <functional>

namespace Quor {

class BalloonTipView;
class Button;
class CharaIconView;
class EquipIconView;
class Image;
class ItemIconView;
class LayoutGroup;
class RectTransform;
class Text;

struct CommonBonusDialogParameter : DialogParameterBase {
    /// A purchase bonus's title and rewards.
    static Shared<CommonBonusDialogParameter> For(const MasterData::PurchaseBonusCampaign& bonus,
                                                  std::string_view messageKey);

    std::string TitleText;
    std::string MessageText;
    std::string ButtonText;
    std::string BannerKey;
    SharedList<Shared<Server::Models::ItemObject>> ItemObjects;
    /// Without one there is no footer button.
    std::function<void()> ButtonCallBack;
    /// Zero keeps the template's size, and its inner margins.
    Vector2 DialogSize;
    Edges LayOutValue;
};

/// Announces a bonus and its rewards.
class CommonBonusDialogView final : public QuorDialogViewBase<CommonBonusDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/bonuses/common_bonus_dialog";

    /// Shows it until its close button or its footer button is clicked.
    static Task<> Show(Shared<Parameter> param);

    Stream<> OnClickFooterButton() const;

private:
    void Initialize() override;
    void SetParameters(Shared<Parameter> param) override;

    void SetBanner(const std::string& key);
    void SetFrame(Vector2 size, Edges padding);
    void CreateItemIcon(const Models::ItemObject& reward);
    template <class Icon>
    Ref<Icon> AddIcon(Ref<Icon> original);
    void ExplainOn(Stream<> clicks, Ref<Component> icon, const MasterData::Item& item);

    Ref<Image> _bannerImage;
    Ref<ItemIconView> _itemIconOrigin;
    Ref<EquipIconView> _equipIconOrigin;
    Ref<CharaIconView> _charaIconOrigin;
    Ref<Text> _titleText;
    Ref<Text> _messageText;
    Ref<Text> _buttonText;
    Ref<Button> _footerButton;
    Ref<BalloonTipView> _balloonTip;
    Ref<RectTransform> _background;
    Ref<LayoutGroup> _layoutGroup;
    FIELDS(_bannerImage, _itemIconOrigin, _equipIconOrigin, _charaIconOrigin, _titleText, _messageText, _buttonText,
           _footerButton, _balloonTip, _background, _layoutGroup)

    Length _templateWidth;
    Length _templateHeight;
    Edges _templatePadding;
};

} // namespace Quor
