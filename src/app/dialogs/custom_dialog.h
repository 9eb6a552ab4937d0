#pragma once

#include "app/dialogs/custom_dialog_presenter.h"
#include "app/dialogs/quor_dialog_view.h"
#include "base/disposable.h"

#include <functional>
#include <type_traits>

namespace Quor {

/// An open dialog. When the holder goes, the view is hidden at once and given back.
template <class TView>
class [[nodiscard]] DialogViewHolder {
public:
    DialogViewHolder() = default;

    explicit DialogViewHolder(Ref<CustomDialogPresenter> presenter) : _view(presenter->Rent().template As<TView>()) {
        _loan = Disposable([presenter, view = _view] {
            if (presenter && view) {
                presenter->Return(view);
            }
        });
    }

    /// Empty after `Dispose`.
    Ref<TView> View() const { return _view; }
    TView* operator->() const { return _view.operator->(); }
    explicit operator bool() const { return static_cast<bool>(_view); }

    void Dispose() {
        _view = nullptr;
        _loan.Dispose();
    }

private:
    Ref<TView> _view;
    Disposable _loan;
};

/// Opens a dialog by its view's type. A view with `static constexpr std::string_view PrefabPath` opens in any scene;
/// one without needs a `CustomDialogPresenter` in a loaded scene.
template <class TView>
class CustomDialog {
public:
    using Parameter = typename TView::Parameter;

    /// Finishes when the open animation has.
    static Task<DialogViewHolder<TView>> Open(Shared<Parameter> param = MakeShared<Parameter>()) {
        DialogViewHolder<TView> holder(Presenter());
        co_await holder->Open(param);
        co_return std::move(holder);
    }

    /// Opens it, waits for a stream or task of the view, closes it and gives that value:
    /// `Show(param, &QuestionDialogView::OnAnswer)`.
    template <class Wait, class Answer = decltype(std::invoke(std::declval<Wait>(), std::declval<TView&>())
                                                      .operator co_await()
                                                      .await_resume())>
    static Task<Answer> Show(Shared<Parameter> param, Wait wait) {
        const DialogViewHolder<TView> dialog = co_await Open(param);
        if constexpr (std::is_void_v<Answer>) {
            co_await std::invoke(wait, *dialog.View());
            co_await dialog->Close();
        } else {
            Answer answer = co_await std::invoke(wait, *dialog.View());
            co_await dialog->Close();
            co_return answer;
        }
    }

    /// Shows it until its close button is clicked.
    static Task<> Show(Shared<Parameter> param = MakeShared<Parameter>()) { return Show(param, &TView::OnClickClose); }

    /// The view that the first opening shows, open or not.
    static Ref<TView> Original() { return Presenter()->Original().template As<TView>(); }

private:
    static Ref<CustomDialogPresenter> Presenter() {
        if constexpr (requires { TView::PrefabPath; }) {
            return CustomDialogPresenter::Require(IsA<TView>, TView::PrefabPath, typeid(TView));
        } else {
            return CustomDialogPresenter::Require(IsA<TView>, {}, typeid(TView));
        }
    }
};

} // namespace Quor
