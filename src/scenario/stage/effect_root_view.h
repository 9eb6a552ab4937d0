#pragma once

// Screen effects for the story. No script command reaches them.

#include "engine/engine.h"
#include "engine/math/color.h"
#include "engine/tween/tween.h"
#include "framework/core/view_base.h"

namespace Quor {

class AlphaFade;
class Image;

enum class EffectType { Shake, White_out, Black_out, Fade_in, Heart, Sparkle, Snow, Flower, Leaf, Flare, Sunny, Hide };

/// Makes the particle effects, which are named like "adveffect_snow002".
namespace AdvPrefabLoader {

/// Those that have a template, inactive.
Task<std::vector<Ref<Node>>> CreateEffects(Ref<Node> parent);
Task<Ref<Node>> LoadCreatePrefab(std::string keyName, Ref<Node> parent);

} // namespace AdvPrefabLoader

/// A coloured cover, and shakes of the stage.
class EffectNonImgView final : public Kestrel::ViewBase<> {
public:
    void Initialize();
    /// `value` counts the targets from 1, and 0 is all of them. A loop goes on until it is killed.
    Task<> SetShakeTarget(float during, int value, bool loop);
    void KillShake();
    Task<> WhiteOut(float during) { return FadeIn(Color::White, during); }
    Task<> BlackOut(float during) { return FadeIn(Color::Black, during); }
    Task<> FadeOut(float duration);
    /// Takes the cover away at once.
    void Hide();
    bool IsActiveScreen() const;

    bool IsFade = false;

private:
    Task<> FadeIn(Color color, float duration);

    Ref<Image> _effectImage;
    Ref<AlphaFade> _alphaFade;
    std::vector<Ref<Node>> _shakeTargets;
    FIELDS(_effectImage, _alphaFade, _shakeTargets)

    std::vector<Tween> _shakes;
};

/// Shows one particle effect at a time.
class EffectImgView final : public Kestrel::ViewBase<> {
public:
    Task<> Initialize();
    /// `value` is the variant. Finishes when the emission has stopped, or at once for a loop or a missing effect.
    Task<> ShowEffect(EffectType type, float during, int value, bool loop);
    void HideEffects();

private:
    std::vector<Ref<Node>> _effects;
};

/// Hands an effect to the view that shows its kind.
class EffectRootView final : public Kestrel::ViewBase<> {
public:
    void Initialize();
    /// A `during` of zero or less takes a default time, and makes a shake or the weather go on until it is hidden.
    Task<> ShowEffect(EffectType type, float during, int value);
    void HideEffect();

private:
    Ref<EffectImgView> _effectImgView;
    Ref<EffectNonImgView> _effectNonImgView;
    FIELDS(_effectImgView, _effectNonImgView)
};

} // namespace Quor
