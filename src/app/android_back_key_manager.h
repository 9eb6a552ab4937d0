#pragma once

#include "engine/engine.h"
#include "framework/core/singleton.h"

#include <functional>
#include <memory>
#include <vector>

namespace Quor {

class Component;

/// Hands the back key to the dialog on top or, without one, to the scene.
class AndroidBackKeyManager final : public Singleton<AndroidBackKeyManager> {
public:
    static void Initialize() { Instance(); }

    /// Until it is disposed or its owner goes, the action has the key whenever its owner is on top. Of owners on one
    /// canvas, that is the latest. While `validate` is false the key does nothing. During the tutorial nothing is
    /// registered.
    static Subscription AddAction(Ref<const Component> owner, std::function<void()> action,
                                  std::function<bool()> validate = DefaultValidate);
    static void ClearBackKeyAction();
    /// False while the fade or a request keeps taps off.
    static bool DefaultValidate();

    static void SetSceneAction(Owner owner, std::function<void()> action);
    static void DisposeSceneAction();

    static void SetIsEnableBackKey(bool isEnableBackKey) { Instance()->_isEnableBackKey = isEnableBackKey; }
    /// Whether the key is switched on and no `InputGuard` blocks it.
    static bool IsEnableBackKey();
    static bool CanUseBackKeyScene();

    /// Runs the action on top as the key would, but never the scene's.
    static void InvokeBackKey();

private:
    struct BackAction;

    /// Null when there is none.
    std::shared_ptr<BackAction> TopAction() const;
    void Update() override;

    std::vector<std::shared_ptr<BackAction>> _backActions;
    Subject<> _onClickAndroidBack;
    bool _isEnableBackKey = true;
};

} // namespace Quor
