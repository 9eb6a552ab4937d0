#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "base/shared_list.h"
#include "widgets/dialogs/mail_detail_get_dialog_parameter.h"

namespace Quor {

class RewardIconsView;
class Text;

/// One page of received things: a grid of icons between two optional texts.
class MailDetailGetDialogContentView final : public Component {
public:
    using Items = SharedList<Shared<Server::Models::ItemObject>>;

    /// Once for each page view.
    void SetData(const MailDetailGetDialogParameter& param,
                 const MailDetailGetDialogParameter::ShowMailDialogContent& page, const Items& itemObjects,
                 const std::string& message);

private:
    Ref<Text> _topText;
    Ref<RewardIconsView> _itemListContentArea;
    Ref<Text> _bottomText;
    FIELDS(_topText, _itemListContentArea, _bottomText)
};

/// Shows what the player has just received. Open it through `QuorDialogUtility`.
class MailDetailGetDialogView final : public QuorDialogViewBase<MailDetailGetDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/dialogs/mail_detail_get_dialog";

private:
    void SetParameters(Shared<MailDetailGetDialogParameter> param) override;
    void OnHide() override;

    void SetFrame(bool hasTitle, bool hasManyIcons);
    Ref<MailDetailGetDialogContentView> AddPage();
    MailDetailGetDialogContentView::Items ItemsOfOnlyPage() const;
    std::string CreateTextContents() const;

    Ref<ScrollView> _scrollRect;
    Ref<MailDetailGetDialogContentView> _mailDetailContentViewOrigin;
    std::vector<Ref<Node>> _titleObjects;
    /// The one for few icons, and the one for many.
    std::vector<Ref<Node>> _closeButtons;
    FIELDS(_scrollRect, _mailDetailContentViewOrigin, _titleObjects, _closeButtons)
};

} // namespace Quor
