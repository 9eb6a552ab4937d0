#pragma once

#include "engine/scene/component_pool.h"
#include "framework/core/presenter_base.h"
#include "framework/dialogs/dialog_view.h"

namespace Quor::Kestrel {

/// Hears every request of `Dialog` on the event bus, and serves those for its own type of view.
class IDialogHandler {
public:
    virtual void Open(const std::type_info& viewType, Shared<DialogParameterBase> parameter,
                      DialogCallback onClick) = 0;
    virtual void Close(const std::type_info& viewType) = 0;

protected:
    ~IDialogHandler() = default;
};

/// Opens and closes the framework's dialogs by the type of their view. Without a presenter for it nothing happens.
class Dialog {
public:
    /// Any button closes it.
    template <class View>
    static void Open(Shared<typename View::Parameter> parameter) {
        SendOpen(typeid(View), parameter, nullptr);
    }

    /// The buttons go to `onClick`, which has to close the dialog. Once `owner` is gone they close it themselves.
    template <class View>
    static void Open(Shared<typename View::Parameter> parameter, Owner owner, DialogCallback onClick) {
        SendOpen(typeid(View), parameter, [owner, onClick = std::move(onClick)](Ref<DialogButton> button) {
            if (owner) {
                onClick(button);
            } else {
                Close<View>();
            }
        });
    }

    template <class View, class... Callback>
    static void Open(std::string title, std::string body, Callback... ownerAndOnClick) {
        Open<View>(Share(DialogParameter{.Title = std::move(title), .Body = std::move(body)}), ownerAndOnClick...);
    }

    /// Closes the newest dialog of that type.
    template <class View>
    static void Close() {
        SendClose(typeid(View));
    }

private:
    static void SendOpen(const std::type_info& viewType, const Shared<DialogParameterBase>& parameter,
                         const DialogCallback& onClick);
    static void SendClose(const std::type_info& viewType);
};

/// Shows one type of dialog: its own view first, and a clone on top for each further request.
class DialogPresenter : public PresenterBase, public IDialogHandler {
public:
    void Initialize() override;
    void Open(const std::type_info& viewType, Shared<DialogParameterBase> parameter, DialogCallback onClick) override;
    void Close(const std::type_info& viewType) override;

protected:
    void OnDestroy() override;

private:
    bool Serves(const std::type_info& viewType) const;
    Ref<DialogViewBase<>> RentClone();

    Ref<DialogViewBase<>> _view;
    FIELDS(_view)

    /// Oldest first.
    std::vector<Ref<DialogViewBase<>>> _openViews;
    ComponentPool<DialogViewBase<>> _viewPool;
};

} // namespace Quor::Kestrel
