#include "app/android_back_key_manager.h"

#include "app/fade/fade_manager.h"
#include "app/game_manager.h"
#include "app/input_guard.h"
#include "app/tutorial_manager.h"
#include "engine/input/input.h"

namespace Quor {

struct AndroidBackKeyManager::BackAction final : Tether {
    void Cut() override {
        if (IsLive()) {
            std::erase_if(Instance()->_backActions, [this](const auto& stacked) { return stacked.get() == this; });
        }
    }

    std::function<void()> Action;
    std::function<bool()> Validate;
};

Subscription AndroidBackKeyManager::AddAction(Owner owner, std::function<void()> action,
                                              std::function<bool()> validate) {
    if (!owner || TutorialManager::Instance()->IsPlayTutorial()) {
        return {};
    }
    const auto entry = std::make_shared<BackAction>();
    entry->Action = std::move(action);
    entry->Validate = std::move(validate);
    Instance()->_backActions.push_back(entry);
    owner.Get()->Tie(entry);
    return Subscription(entry);
}

void AndroidBackKeyManager::ClearBackKeyAction() {
    Instance()->_backActions.clear();
}

bool AndroidBackKeyManager::DefaultValidate() {
    const Ref<FadeManager> fade = FadeManager::Instance();
    return !fade->IsInFade() && !fade->IsConnecting();
}

void AndroidBackKeyManager::SetSceneAction(Owner owner, std::function<void()> action) {
    DisposeSceneAction();
    Instance()->_onClickAndroidBack.Subscribe(owner, std::move(action));
}

void AndroidBackKeyManager::DisposeSceneAction() {
    Instance()->_onClickAndroidBack.ClearSubscribers();
}

bool AndroidBackKeyManager::IsEnableBackKey() {
    return Instance()->_isEnableBackKey && !InputGuard::IsBackKeyBlocked();
}

bool AndroidBackKeyManager::CanUseBackKeyScene() {
    const SceneName scene = GameManager::GetCurrentSceneName();
    return scene == SceneName::Title || scene == SceneName::Battle || scene == SceneName::Home;
}

void AndroidBackKeyManager::InvokeBackKey() {
    if (Instance()->_backActions.empty()) {
        return;
    }
    const std::shared_ptr<BackAction> top = Instance()->_backActions.back(); // The action may take itself off.
    if (top->Validate()) {
        top->Action();
    }
}

void AndroidBackKeyManager::Update() {
    if (!Input::WasKeyPressed(Key::Back) || !IsEnableBackKey() || !CanUseBackKeyScene()) {
        return;
    }
    if (_backActions.empty()) {
        _onClickAndroidBack.Send();
    } else {
        InvokeBackKey();
    }
}

} // namespace Quor
