#pragma once

#include "app/dialogs/dialog_const.h"
#include "app/dialogs/quor_dialog_view.h"
#include "sound/sound_define.h"

#include <string>

namespace Quor {

class PackItemContent;
class QuorButton;
class RectTransform;
class Text;

/// What the stock dialog shows. A button without a text is hidden.
struct CommonDialogParameter : DialogParameterBase {
    Size DialogSize = Size::Small;
    bool IsError = false;
    std::string Title;
    std::string Message;
    /// In red, under the message.
    std::string AlertMessage;
    std::string NegativeButtonText;
    std::string PositiveButtonText;
    bool IsInteractablePositiveButton = true;
    std::string NeutralButtonText;
    /// The click that the neutral and icon buttons share. `Ok` stands in for `None`.
    SoundDefine::SEType NeutralButtonSeType = SoundDefine::SEType::None;
    std::string IconButtonText;
    std::string IconButtonItemIcon;
    /// These two describe the dialog to its opener, and do not change its look.
    bool IsModal = false;
    bool IsSystemDialog = false;
    bool IsCloseButton = false;
    bool IsShowCrystal = false;
    bool IsShowEventPackTicket = false;

    /// Sets the single button: the icon button when an icon is named, and otherwise the neutral one.
    void SetNeutralButton(std::string text, SoundDefine::SEType se = SoundDefine::SEType::None,
                          std::string buttonIcon = {});
};

/// The stock dialog: a title, a message and up to five buttons. It never closes by itself.
class CommonDialogView final : public QuorDialogViewBase<CommonDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/dialogs/common_dialog";

    Stream<> OnClickNegativeButton() const;
    Stream<> OnClickNeutralButton() const;
    Stream<> OnClickIconButton() const;
    Stream<> OnClickPositiveButton() const;
    Stream<> OnClickCloseButton() const;

    /// Any way to dismiss a notice: its single button, the backdrop or the back key.
    Stream<> OnClickDismiss() const;
    /// True for the positive button; false for the negative one and, if allowed, the backdrop and the back key.
    Stream<bool> OnAnswer(bool isModalClickable = true) const;

private:
    void SetParameters(Shared<CommonDialogParameter> param) override;
    /// It lies over the fade, so the key reaches it during one.
    bool ValidateAndroidBack() const override { return true; }

    void ShowTexts();
    void ShowButtons();
    void ShowHoldings();
    void SetHasCrystalCount();
    void SetHasEventPackTicket();

    Ref<RectTransform> _dialogRect;
    Ref<Node> _titleArea;
    Ref<Text> _titleText;
    Ref<Node> _errorTitleArea;
    Ref<Text> _errorTitleText;
    Ref<RectTransform> _body;
    Ref<ScrollView> _scrollArea;
    Ref<Text> _scrollMessage;
    Ref<Text> _lowerAlertMessage;
    Ref<QuorButton> _negativeButton;
    Ref<QuorButton> _neutralButton;
    Ref<QuorButton> _positiveButton;
    Ref<QuorButton> _iconButton;
    Ref<QuorButton> _closeButton;
    Ref<Node> _crystalCountItemArea;
    Ref<PackItemContent> _usePremiumCrystalContent;
    Ref<PackItemContent> _useFreeCrystalContent;
    FIELDS(_dialogRect, _titleArea, _titleText, _errorTitleArea, _errorTitleText, _body, _scrollArea, _scrollMessage,
           _lowerAlertMessage, _negativeButton, _neutralButton, _positiveButton, _iconButton, _closeButton,
           _crystalCountItemArea, _usePremiumCrystalContent, _useFreeCrystalContent)
};

} // namespace Quor
