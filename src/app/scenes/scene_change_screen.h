#pragma once

#include "app/touch/screen_touch.h"

#include <string>

namespace Quor {

/// A screen that waits for a touch.
class SceneChangeScreenView final : public Component {
public:
    using Requires = ScreenTouch;

    bool IsTouch() const { return GetComponent<ScreenTouch>()->IsTouch(); }
    /// Replaces all scenes, without a fade.
    static void ChangeScene(std::string nextScene);
};

/// Goes on to another scene at a touch.
class SceneChangeScreenPresenter final : public Component {
public:
    using Requires = SceneChangeScreenView;

private:
    void LateUpdate() override;

    std::string _nextScene;
    FIELDS(_nextScene)
};

} // namespace Quor
