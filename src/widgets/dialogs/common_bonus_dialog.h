#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "engine/ui/layout/layout_types.h"
#include "protocol/models/inventory.h"
#include "protocol/schema/fwd.h"

#include <functional>

namespace Quor {

class Button;
class Image;
class LayoutGroup;
class RectTransform;
class RewardIconsView;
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
    void OnHide() override;

    void SetBanner(const std::string& key);
    void SetFrame(Vector2 size, Edges padding);

    Ref<Image> _bannerImage;
    Ref<RewardIconsView> _rewards;
    Ref<Text> _titleText;
    Ref<Text> _messageText;
    Ref<Text> _buttonText;
    Ref<Button> _footerButton;
    Ref<RectTransform> _background;
    Ref<LayoutGroup> _layoutGroup;
    FIELDS(_bannerImage, _rewards, _titleText, _messageText, _buttonText, _footerButton, _background, _layoutGroup)

    Length _templateWidth;
    Length _templateHeight;
    Edges _templatePadding;
};

} // namespace Quor
