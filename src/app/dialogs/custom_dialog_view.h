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
    /// An override of these two calls that of its base class.
    virtual Task<> OnOpen() { return {}; }
    virtual Task<> OnClose() { return {}; }
    /// On every way out: after `OnClose`, and when the holder goes without a `Close`.
    virtual void OnHide() {}

    /// What comes before the parameters of an opening.
    void PrepareOpening();

    /// A clone of a node or a component that is destroyed when the view is hidden.
    template <class T>
    Ref<T> CloneWhileOpen(Ref<T> original, Ref<Node> parent) {
        const Ref<T> clone = Clone(original, parent);
        if constexpr (std::is_same_v<T, Node>) {
            DestroyOnHide(clone);
        } else {
            DestroyOnHide(clone->GetNode());
        }
        return clone;
    }
    void DestroyOnHide(Ref<Node> node) { _nodesWhileOpen.push_back(node); }

    /// Subscriptions that end when the view is hidden.
    SubscriptionGroup _whileOpen;

private:
    void RequireState(DialogState state) const;
    void EndOpening();

    DialogState _state = DialogState::Close;
    std::vector<Ref<Node>> _nodesWhileOpen;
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
