#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/schema/trigger_helps.h"

#include <functional>

namespace Quor {

class Button;
class SnapScrollRect;
class Text;
class TipsImage;

struct TipsDialogParameter : DialogParameterBase {
    std::vector<MasterData::TriggerHelp> TriggerHelpList;
    /// Each that is given shows its button.
    std::function<void()> ShopButtonCallBack;
    std::function<void()> EquipButtonCallBack;
    std::function<void()> EventButtonCallBack;
    /// One page of the first tip, in place of all.
    bool IsShowRandom = false;
    /// Runs once the pages are set up.
    std::function<void()> FaidinAction;
};

/// Shows the pages of some tips, one after another.
class TipsDialogView final : public QuorDialogViewBase<TipsDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/tips/tips_dialog";

private:
    void Initialize() override;
    void SetParameters(Shared<TipsDialogParameter> param) override;

    /// Gives their number.
    int CreatePages();
    void BindGoToButton(Ref<Button> button, const std::function<void()>& action);
    void DispPage(int page);

    Ref<Button> _pagerArrowLeft;
    Ref<Button> _pagerArrowRight;
    Ref<Node> _comicListPager;
    Ref<Text> _comicListPagerCountList;
    Ref<SnapScrollRect> _snapScrollRect;
    Ref<Node> _tipsContentArea;
    Ref<TipsImage> _pageContentOrigin;
    Ref<Node> _goToArea;
    Ref<Button> _shopGoToButton;
    Ref<Button> _equipGoToButton;
    Ref<Button> _eventGoToButton;
    FIELDS(_pagerArrowLeft, _pagerArrowRight, _comicListPager, _comicListPagerCountList, _snapScrollRect,
           _tipsContentArea, _pageContentOrigin, _goToArea, _shopGoToButton, _equipGoToButton, _eventGoToButton)

    int _maxPage = 0;
};

} // namespace Quor
