#pragma once

#include "framework/core/view_base.h"
#include "framework/dialogs/dialog_parameter.h"

namespace Quor {
class Canvas;
class Text;
} // namespace Quor

namespace Quor::Kestrel {

enum class DialogButtonType { Decision, Cancel, Close, Other };

/// Marks a button of a dialog view, and says what it means.
class DialogButton final : public Component {
public:
    DialogButtonType ButtonType = DialogButtonType::Decision;
    /// Tells buttons of the type `Other` apart.
    std::string OtherButtonTag;
    FIELDS(ButtonType, OtherButtonTag)
};

using DialogCallback = std::function<void(Ref<DialogButton>)>;

template <class Parameter = void>
class DialogViewBase;

/// Opens, closes and reports its buttons. While `IsAnimating` it ignores all three.
template <>
class DialogViewBase<void> : public ViewBase<> {
public:
    /// `parameter` is empty or of the view's own parameter type. Without a callback any button closes the view.
    void Open(Shared<DialogParameterBase> parameter, DialogCallback onClick);
    void Close();
    void OnClickDialogButton(Ref<DialogButton> button);

    /// A view that animates clears this when its animation ends.
    bool IsAnimating = false;

protected:
    DialogViewBase();

    void OnCreate() override;
    virtual void PlayOpen();
    virtual void PlayClose();

    Ref<Canvas> _canvas;

private:
    virtual void TakeParameter(Shared<DialogParameterBase> parameter) = 0;

    FIELDS(_canvas)

    DialogCallback _onClickCallback;
};

/// A dialog view that is opened with a `P`.
template <class P>
class DialogViewBase : public DialogViewBase<> {
public:
    using Parameter = P;

protected:
    virtual void SetParameters(Shared<Parameter> parameter) = 0;

private:
    void TakeParameter(Shared<DialogParameterBase> parameter) final {
        SetParameters(Shared<Parameter>(std::static_pointer_cast<Parameter>(parameter.Pointer())));
    }
};

/// Shows a title and a message.
class DialogView : public DialogViewBase<DialogParameter> {
public:
    DialogView();

protected:
    void SetParameters(Shared<DialogParameter> parameter) override;

private:
    OptionalRef<Text> _title;
    OptionalRef<Text> _body;
    FIELDS(_title, _body)
};

} // namespace Quor::Kestrel
