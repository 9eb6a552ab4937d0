#pragma once

#include "engine/engine.h"
#include "engine/tween/tween.h"
#include "framework/core/view_base.h"

namespace Quor {

class Image;
class Sprite;

/// The picture behind the characters. Two images take turns, so that one can fade into the next.
class BackgroundView final : public Kestrel::ViewBase<> {
public:
    /// By the key of a resource image. An unknown one is logged and changes nothing.
    void SetBg(const std::string& keyName, float crossFadeTime);
    /// A scene without a picture, whose id is 0, starts on black.
    void SetFirstBg(int bgId);
    Task<> ShowBg() { return FadeAll(1); }
    Task<> HideBg() { return FadeAll(0); }
    void SetActiveBg(bool isActive) { GetNode()->SetActive(isActive); }
    /// Swaps the pictures for the black cover, and back.
    void AlphaBg() { SetCovered(true); }
    void NormalBg() { SetCovered(false); }
    /// With a `time` of zero it shakes until the scene closes.
    Task<> ShakeBg(float time, float intensity);

    bool IsFade = false;

private:
    void OnDisable() override { Tweens::KillAll(this); }

    void CrossFade(Shared<Sprite> picture, float time);
    Task<> AlphaFade(Ref<Image> image, float toAlpha, float duration);
    Task<> FadeAll(float toAlpha);
    void SetCovered(bool isCovered);

    std::vector<Ref<Image>> _bgImages;
    Ref<Node> _blackAlphaBg;
    FIELDS(_bgImages, _blackAlphaBg)

    /// Of the image that got the last picture.
    int _index = 1;
};

} // namespace Quor
