/*
 * Plays screen effects of two kinds: a coloured cover with shakes of stage nodes, and particle
 * prefabs. The root view turns a type and a duration into a call on the view for that kind. The
 * particle prefabs are cloned once at initialization and stay inactive, and showing one means
 * finding it by its generated name and switching it on. Shakes are kept in a list, so that endless
 * ones can be killed later.
 */
#include "scenario/stage/effect_root_view.h"

#include "app/fade/alpha_fade.h"
#include "base/format.h"
#include "base/text.h"
#include "engine/render/world/particles.h"
#include "engine/ui/graphics/image.h"
#include "framework/assets/remote_asset_utility.h"
#include "scenario/stage/story_shake.h"

namespace Quor {

REGISTER_COMPONENT(EffectNonImgView);
REGISTER_COMPONENT(EffectImgView);
REGISTER_COMPONENT(EffectRootView);

namespace {

constexpr float DefaultTime = 1;
constexpr float OneShotDefaultTime = 3;
constexpr float ShakeIntensity = 3;
constexpr int Variants = 3;
constexpr std::array ParticleKinds = {EffectType::Heart, EffectType::Sparkle, EffectType::Snow, EffectType::Flower,
                                      EffectType::Leaf,  EffectType::Flare,   EffectType::Sunny};

// `Heart` and 1 give "adveffect_heart001". The two zeros are fixed, so a variant of 10 would end
// in "0010". The same name serves for loading and for finding the clone in `ShowEffect`, so both
// depend on this format.
std::string NameOf(EffectType type, int variant) {
    return Format("adveffect_{0}00{1}", ToLower(EnumName(type)), variant);
}

// Reads the kind back from the node's name. It has to agree with the types that
// `EffectRootView::ShowEffect` treats as one-shots.
bool IsOneShot(const Node& effect) {
    return Contains(effect.Name, "heart") || Contains(effect.Name, "sparkle");
}

} // namespace

// Tries 7 kinds with 3 variants each, 21 names, one after another. A missing one is left out, so
// an index in the result says nothing about kind or variant.
Task<std::vector<Ref<Node>>> AdvPrefabLoader::CreateEffects(Ref<Node> parent) {
    std::vector<Ref<Node>> effects;
    for (const EffectType kind : ParticleKinds) {
        for (int variant = 1; variant <= Variants; ++variant) {
            if (const Ref<Node> effect = co_await LoadCreatePrefab(NameOf(kind, variant), parent)) {
                effect->SetActive(false);
                effects.push_back(effect);
            }
        }
    }
    co_return effects;
}

Task<Ref<Node>> AdvPrefabLoader::LoadCreatePrefab(std::string keyName, Ref<Node> parent) {
    using Kestrel::RemoteAssetUtility;
    const std::string address = "Effect/story/" + keyName + ".prefab";
    // The existence check comes first, so a variant without an asset gives null and no load is
    // started.
    const Ref<Node> original =
        RemoteAssetUtility::Exists<Node>(address) ? co_await RemoteAssetUtility::GetAsset<Node>(address) : nullptr;
    co_return original ? Clone(original, parent) : nullptr;
}

void EffectNonImgView::Initialize() {
    _alphaFade->SetAlpha(0);
    Hide();
}

Task<> EffectNonImgView::SetShakeTarget(float during, int value, bool loop) {
    // Drops the shakes that have ended, or the list would grow with each call.
    std::erase_if(_shakes, [](const Tween& shake) { return !shake; });
    std::vector<Task<>> ends;
    // A `value` of 2 picks index 1. One beyond the targets, or below 0, makes `at` throw before
    // any shake has started.
    for (const Ref<Node>& target : value == 0 ? _shakeTargets : std::vector{_shakeTargets.at(value - 1)}) {
        _shakes.push_back(StoryShake::Once(this, target, during, ShakeIntensity).SetLoops(loop ? Tween::Endless : 1));
        ends.push_back(_shakes.back());
    }
    // Finishes with the last of the shakes, so for a loop it waits until `KillShake`.
    return WhenAll(ends);
}

void EffectNonImgView::KillShake() {
    // The list is emptied before the first kill, so whatever a kill sets off cannot disturb the
    // iteration. Each kill also puts its node back in place, through the handler that
    // `StoryShake::Once` attached.
    for (const Tween& shake : std::exchange(_shakes, {})) {
        shake.Kill();
    }
}

Task<> EffectNonImgView::FadeIn(Color color, float duration) {
    // Colour and alpha are set while the node may still be off, so the previous cover does not
    // flash up when it is switched on.
    _effectImage->SetColor(color);
    _alphaFade->SetAlpha(0);
    GetNode()->SetActive(true);
    IsFade = true;
    co_await _alphaFade->FadeIn({}, duration);
    IsFade = false;
}

Task<> EffectNonImgView::FadeOut(float duration) {
    IsFade = true;
    co_await _alphaFade->FadeOut([this] { GetNode()->SetActive(false); }, duration);
    IsFade = false;
}

// A fade still running would go on changing the alpha of the hidden cover, so it is stopped first.
void EffectNonImgView::Hide() {
    _alphaFade->KillTweener();
    GetNode()->SetActive(false);
}

bool EffectNonImgView::IsActiveScreen() const {
    return _effectImage->IsActiveAndEnabled();
}

Task<> EffectImgView::Initialize() {
    _effects = co_await AdvPrefabLoader::CreateEffects(GetNode());
    for (const Ref<Node>& effect : _effects) {
        // Recursive, because the particle systems nested in a prefab must be drawn on the same
        // layer as its root.
        effect->SetLayerRecursively(Layers::Index(IsOneShot(*effect) ? "Scene_front_over" : "Scene_front_middle"));
    }
}

Task<> EffectImgView::ShowEffect(EffectType type, float during, int value, bool loop) {
    // Clears the stage even when the wanted effect turns out to be missing.
    HideEffects();
    const Ref<Node> effect = GetNode()->FindChild(NameOf(type, value));
    if (!effect) {
        co_return;
    }
    effect->SetActive(true);
    // The node stays active after the stop, until `HideEffects` is next called.
    if (!loop) {
        co_await Delay(during);
        effect->GetComponent<Particles>()->Stop();
    }
}

void EffectImgView::HideEffects() {
    for (const Ref<Node>& effect : _effects) {
        effect->SetActive(false);
    }
}

void EffectRootView::Initialize() {
    _effectImgView->Initialize();
    _effectNonImgView->Initialize();
}

Task<> EffectRootView::ShowEffect(EffectType type, float during, int value) {
    // A `during` of 0 gives a loop with a time of 1, and 2.5 gives a single run of 2.5 seconds.
    // The covers use the time alone and ignore the loop.
    const bool loop = during <= 0;
    const float time = loop ? DefaultTime : during;
    switch (type) {
    case EffectType::Shake:
        return _effectNonImgView->SetShakeTarget(time, value, loop);
    case EffectType::White_out:
        return _effectNonImgView->WhiteOut(time);
    case EffectType::Black_out:
        return _effectNonImgView->BlackOut(time);
    // The picture fades in by fading the cover out.
    case EffectType::Fade_in:
        return _effectNonImgView->FadeOut(time);
    case EffectType::Heart:
    case EffectType::Sparkle:
        // Ignores `during`: these play for 3 seconds and never loop.
        return _effectImgView->ShowEffect(type, OneShotDefaultTime, value, false);
    case EffectType::Snow:
    case EffectType::Flower:
    case EffectType::Leaf:
    case EffectType::Flare:
    case EffectType::Sunny:
        return _effectImgView->ShowEffect(type, time, value, loop);
    // `Hide` ends up here, like any value without a case.
    default:
        HideEffect();
        return {};
    }
}

void EffectRootView::HideEffect() {
    _effectImgView->HideEffects();
    _effectNonImgView->Hide();
    _effectNonImgView->KillShake();
}

} // namespace Quor
