/*
 * Loads prefabs under a common root and shows one at a time, keeping those already made in a cache
 * by path. Loading leaves the prefab still, and `PlayAnimationAndParticle` starts it, so a caller
 * needs both steps. One subclass builds the path of a flat character, the other that of an emote
 * icon, which it also places beside the face.
 */
#include "scenario/stage/ui_prefab_view.h"

#include "engine/animation/animator.h"
#include "engine/render/world/particles.h"
#include "engine/ui/graphics/graphic.h"
#include "engine/ui/ui_tweens.h"
#include "masterdata/queries/resources.h"
#include "protocol/schema/adv_characters.h"
#include "protocol/schema/prefab_configurations.h"
#include "widgets/characters/model_controller.h"

namespace Quor {

REGISTER_COMPONENT(CharacterPrefabView);
REGISTER_COMPONENT(EmoteIconView);

namespace {

/// Interface units per step of an icon's offset.
constexpr int PixelConvert = 6;

// Takes null, so callers need not check whether a prefab is loaded. Particles are played or
// stopped, while animators are frozen by disabling them.
void SetPlaying(Ref<Node> object, bool isPlaying) {
    if (!object) {
        return;
    }
    for (const Ref<Particles>& particles : object->GetComponentsInChildren<Particles>()) {
        isPlaying ? particles->Play() : particles->Stop();
    }
    for (const Ref<Animator>& animator : object->GetComponentsInChildren<Animator>()) {
        animator->SetEnabled(isPlaying);
    }
}

} // namespace

void UIPrefabView::Initialize() {
    Tweens::KillAll(this);
    _characterPrefabRoot->Alpha = 1;
}

Task<Ref<Node>> UIPrefabView::GetPrefabAsync(std::string path) {
    if (path.empty()) {
        co_return nullptr;
    }
    // The old prefab goes before the load begins, so it is not seen during the wait. An empty path
    // has returned by now and leaves it untouched.
    if (_childPrefab) {
        StopAnimationAndParticle();
        _childPrefab->SetActive(false);
    }
    // The lookup adds a null entry for a new path. If the load fails the entry stays null, so the
    // next request tries again.
    if (!_cachePrefabDic[path]) {
        if (const Ref<Node> created = co_await ModelController::Instance()->ResourceLoadModel(path)) {
            created->SetParent(_characterPrefabRoot->GetNode(), Keep::LocalPose);
            _cachePrefabDic[path] = created;
        }
    }
    _childPrefab = _cachePrefabDic[path];
    if (_childPrefab) {
        _childPrefab->SetActive(true);
        SetConfig();
    }
    co_return _childPrefab;
}

void UIPrefabView::SetConfig() {
    for (const Ref<Particles>& particles : _childPrefab->GetComponentsInChildren<Particles>()) {
        // Switching the prefab on would otherwise start its particles by itself. What they have
        // already emitted is cleared too, so it begins fresh when played.
        particles->PlayOnEnable = false;
        particles->StopAndClear();
    }
    StopAnimationAndParticle();
}

void UIPrefabView::PlayAnimationAndParticle() {
    GetNode()->SetActive(true);
    _characterPrefabRoot->Alpha = 1;
    if (_childPrefab) {
        _childPrefab->SetActive(true);
    }
    SetPlaying(_childPrefab, true);
}

void UIPrefabView::StopAnimationAndParticle() {
    SetPlaying(_childPrefab, false);
}

Task<> UIPrefabView::FadeOut(float fadeTime) {
    co_await FadeOutAwaiter(fadeTime);
    // Checked after the wait, as the current prefab may have changed or gone during the fade.
    if (_childPrefab) {
        _childPrefab->SetActive(false);
    }
}

Task<> UIPrefabView::Fade(float from, float to, float fadeTime) {
    // Applied at once, so the fade starts from `from` whatever the alpha was.
    _characterPrefabRoot->Alpha = from;
    return Tweens::Fade(this, _characterPrefabRoot, to, fadeTime);
}

void UIPrefabView::ChangeColor(Color color) {
    for (const Ref<Graphic>& graphic : _characterPrefabRoot->GetComponentsInChildren<Graphic>()) {
        graphic->SetColor(color);
    }
}

void UIPrefabView::DestroyObject() {
    // The cache is emptied before anything is destroyed, so no entry can lead to a destroyed node.
    for (const auto& [path, object] : std::exchange(_cachePrefabDic, {})) {
        if (object) {
            object->Destroy();
        }
    }
}

Task<Ref<Node>> CharacterPrefabView::GetCharacterPrefabAsync(const MasterData::AdvCharacter& advChara) {
    const std::string name = advChara.CharaPrefab2d();
    // An empty name is passed on bare, because with the ending added it would no longer count as
    // an empty path.
    return GetPrefabAsync(name.empty() ? name : name + ".prefab");
}

// Offsets count from the face, with `ValueA` to the left and `ValueB` upwards. For a face at (0,
// 15), values of 5 and 10 give (0 - 30, 15 + 60), which is (-30, 75). An icon without a row or
// prefab returns null before the current one is touched.
Task<Ref<Node>> EmoteIconView::GetEmotePrefabAsync(std::string iconName, Vector3 facePosition) {
    const MasterData::PrefabConfiguration row = MasterUtility::GetPrefabConfigurationByKeyname(iconName);
    if (iconName.empty() || row.Prefab().empty()) {
        co_return nullptr;
    }
    const Ref<Node> icon = co_await GetPrefabAsync("Emote/" + row.Prefab() + ".prefab");
    if (icon) {
        SetEmotePos({facePosition.x - static_cast<float>(row.ValueA() * PixelConvert),
                     facePosition.y + static_cast<float>(row.ValueB() * PixelConvert), 0});
        // An earlier fade-out may have left the root transparent, which would hide the new icon.
        _characterPrefabRoot->Alpha = 1;
    }
    co_return icon;
}

Task<> EmoteIconView::Show() {
    PlayAnimationAndParticle();
    return NextFrame();
}

// Goes through all the children, since cached icons stay under the root. The current prefab is not
// forgotten, so `PlayAnimationAndParticle` can switch it on again.
void EmoteIconView::HideEmote() {
    for (Node* icon : _characterPrefabRoot->GetNode()->Children()) {
        icon->SetActive(false);
    }
}

} // namespace Quor
