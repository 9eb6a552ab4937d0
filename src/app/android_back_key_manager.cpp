/*
 * Sends a press of the back key to one receiver. Actions tied to components lie on a stack, and
 * the topmost by canvas order gets the press. Only when the stack is empty does it go to the
 * scene's own action. `Update` drives this and first checks that the key is enabled and the scene
 * allows it.
 */
#include "app/android_back_key_manager.h"

#include "app/fade/fade_manager.h"
#include "app/game_manager.h"
#include "app/input_guard.h"
#include "app/tutorial_manager.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"

#include <algorithm>
#include <ranges>

namespace Quor {

struct AndroidBackKeyManager::BackAction final : Tether {
    // Takes the entry off the stack. After `ClearBackKeyAction` it finds nothing to erase, which
    // does no harm.
    void Cut() override {
        if (IsLive()) {
            std::erase_if(Instance()->_backActions, [this](const auto& stacked) { return stacked.get() == this; });
        }
    }

    int SortingOrder() const {
        const Ref<Canvas> canvas = Place ? Place->GetNode()->GetComponentInParent<Canvas>() : nullptr;
        return canvas ? canvas->SortingOrder() : 0;
    }

    Ref<const Component> Place;
    std::function<void()> Action;
    std::function<bool()> Validate;
};

Subscription AndroidBackKeyManager::AddAction(Ref<const Component> owner, std::function<void()> action,
                                              std::function<bool()> validate) {
    // Nothing is stacked during the tutorial, and the caller gets an empty subscription.
    if (!owner || TutorialManager::Instance()->IsPlayTutorial()) {
        return {};
    }
    const auto entry = std::make_shared<BackAction>();
    entry->Place = owner;
    entry->Action = std::move(action);
    entry->Validate = std::move(validate);
    Instance()->_backActions.push_back(entry);
    owner->Tie(entry);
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
    // Leaves at most one scene action, as the new one replaces the old.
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

std::shared_ptr<AndroidBackKeyManager::BackAction> AndroidBackKeyManager::TopAction() const {
    const auto latestFirst = std::views::reverse(_backActions);
    // `max_element` returns the first of equals, so the reversed view lets the latest entry win a
    // tie. Of entries added with orders 5, 5 and 1, the second is chosen. Orders are read anew at
    // each press.
    const auto top = std::ranges::max_element(latestFirst, {}, [](const auto& entry) { return entry->SortingOrder(); });
    return top != latestFirst.end() ? *top : nullptr;
}

void AndroidBackKeyManager::InvokeBackKey() {
    const std::shared_ptr<BackAction> top = Instance()->TopAction(); // Held, since the action may take itself off.
    // A refusal uses up the press: neither a lower entry nor the scene action gets it.
    if (top && top->Validate()) {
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
