#pragma once

#include "engine/engine.h"
#include "framework/core/component_base.h"
#include "framework/dialogs/dialog_parameter.h"

namespace Quor {

class Canvas;

using Kestrel::DialogParameterBase;

enum class DialogState { Close, OpenAnimation, Open, CloseAnimation };

/// How any dialog view opens and closes, whatever its parameter.
class CustomDialogView : public Kestrel::ComponentBase {
public:
    DialogState State() const { return _state; }
    virtual Ref<Canvas> RootCanvas() const;

    /// These finish with their animations. `Open` throws unless the view is closed, and `Close` unless it is open.
    Task<> Open();
    Task<> Close();
    /// Closes at once, from any state.
    void Hide();

    bool IsInitialized = false;

protected:
    /// Once, before the first parameters.
    virtual void Initialize() {}
    /// An override of these three calls that of its base class.
    virtual Task<> OnOpen() { return {}; }
    virtual Task<> OnClose() { return {}; }
    /// On every way out: after `OnClose`, and when the holder goes without a `Close`.
    virtual void OnHide() {}

    /// What comes before the parameters of an opening.
    void PrepareOpening();

private:
    void RequireState(DialogState state) const;

    DialogState _state = DialogState::Close;
};

/// Gives a kind of dialog view its parameter.
template <class Base, class TParam>
class WithDialogParameter : public Base {
public:
    using Parameter = TParam;
    using Base::Open;

    Task<> Open(Shared<TParam> param) {
        this->PrepareOpening();
        _param = param;
        SetParameters(param);
        co_await this->Open();
    }

protected:
    /// At every opening, while the view is still hidden.
    virtual void SetParameters(Shared<TParam> param) {}

    /// That of the latest opening. The opener shares it, so answers may be written into it.
    Shared<TParam> _param;
};

/// A dialog view without animations, backdrop or back key.
template <class TParam = DialogParameterBase>
class CustomDialogViewBase : public WithDialogParameter<CustomDialogView, TParam> {};

} // namespace Quor
