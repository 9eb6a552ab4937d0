#pragma once

#include "engine/engine.h"
#include "engine/tween/tween.h"
#include "framework/core/view_base.h"

namespace Quor {

class Button;
class Image;
class Sprite;
class Text;

/// The frame around the message, with the speaker's name.
class MessageWindowView final : public Kestrel::ViewBase<> {
public:
    void Initialize();
    void Show() { GetNode()->SetActive(true); }
    void Hide() { GetNode()->SetActive(false); }
    /// A key that names no character is shown as it stands.
    void SetNameText(const std::string& keyName);
    void SetWindowType(int type);

    /// Finishes when the shake does, or is killed. With a `during` of zero only the latter ends it.
    Task<> SetShakeWindow(float during, int size);
    bool IsShaking() const { return _shakeTweener.IsActive(); }
    void KillShakeWindow() { _shakeTweener.Kill(); }

    /// The button that shows while auto mode is on, and ends it.
    void SetAutoShown(bool isShown);
    Stream<> AutoOnClickAsObservable() const;

private:
    Ref<Image> _windowImage;
    std::vector<Shared<Sprite>> _windowSprites;
    Ref<Node> _namePlate;
    Ref<Text> _nameText;
    Ref<Button> _autoOnButton;
    FIELDS(_windowImage, _windowSprites, _namePlate, _nameText, _autoOnButton)

    Tween _shakeTweener;
};

/// The bobbing arrow that asks for a tap.
class ProgressSymbolView final : public Kestrel::ViewBase<> {
public:
    void Initialize();
    void Show() { GetNode()->SetActive(true); }
    void Hide() { GetNode()->SetActive(false); }

private:
    Ref<Node> _symbolImage;
    FIELDS(_symbolImage)

    Tween _animation;
};

} // namespace Quor
