/*
 * Builds a small scene of an agent and three effects, and keeps its opacity and visibility as last
 * asked for. Loading starts all models together and then collects them. Show, Hide and SetAlphas
 * only store their values and call Refresh, which applies them to whatever has arrived, so they
 * may be called before, during or after the load.
 */
#include "settings/previews/effect_preview_window_view.h"

#include "engine/render/world/renderer.h"
#include "framework/assets/remote_asset_utility.h"
#include "settings/previews/prop.h"
#include "widgets/characters/character_material_controller.h"
#include "widgets/characters/model_controller.h"

namespace Quor {
namespace {

constexpr int PreviewVeyraId = 6;
constexpr const char* PreviewNormalBulletModelName = "eff_pl_axe_Bullet_01";
constexpr const char* PreviewSkillBulletModelName = "eff_buff_Shuriken_strike_flame_01";
constexpr const char* PreviewBuffEffectModelName = "eff_buff_Circle_thunder_01";

} // namespace

/// The floor of the preview, and the places of its effects.
class EffectPreviewSet final : public Component {
public:
    Ref<Node> NormalBulletArea;
    Ref<Node> SkillBulletArea;
    Ref<Node> BuffEffectArea;
    FIELDS(NormalBulletArea, SkillBulletArea, BuffEffectArea)
};

REGISTER_COMPONENT(EffectPreviewSet);
REGISTER_COMPONENT(EffectPreviewWindowView);

Task<> EffectPreviewWindowView::LoadPreviewModel() {
    Initialize();
    const Ref<EffectPreviewSet> set = Clone(_setPrefab, _characterArea->Parent());
    // The floor and effect places take the agent's layer, as MakeProp later does for the effects
    // themselves.
    set->GetNode()->SetLayerRecursively(_characterArea->Layer());

    // All four loads are started before the first co_await, so they run side by side. Awaiting
    // each one where it starts would load them one after another.
    const Task<> agent = LoadCharacter(PreviewVeyraId);
    const auto normal =
        CreateBullet(ModelController::LoadBulletModel(PreviewNormalBulletModelName), set->NormalBulletArea);
    const auto skill =
        CreateBullet(ModelController::LoadBulletModel(PreviewSkillBulletModelName), set->SkillBulletArea);
    const auto buff =
        CreateBullet(ModelController::LoadBuffEffectTemplate(PreviewBuffEffectModelName), set->BuffEffectArea);
    _normalBullet = co_await normal;
    _skillBullet = co_await skill;
    _buffEffect = co_await buff;
    co_await agent;

    // Without an agent there is no material controller either, and Refresh then skips that part.
    if (_characterObject) {
        _characterMaterialController = ModelController::LoadModelCharacterMaterialController(_characterObject);
    }
    // Applies what Show, Hide and SetAlphas stored while the models were still loading.
    Refresh();
}

// The parameters are taken by value because this coroutine goes on using them after its caller has
// moved on.
Task<Ref<Tint>> EffectPreviewWindowView::CreateBullet(Kestrel::LoadHandle<Ref<Node>> model, Ref<Node> area) {
    // Tied to this component before the wait, so that the early return for a missing model needs
    // no release of its own.
    Kestrel::RemoteAssetUtility::ReleaseHandleWith(this, model);
    const Ref<Node> original = co_await model;
    if (!original) {
        co_return nullptr;
    }
    const Ref<Node> bullet = Clone(original, area);
    MakeProp(bullet, _characterArea);
    // Stays hidden until Refresh has given it its opacity and decided whether it is shown.
    bullet->SetActive(false);
    co_return bullet->GetOrAddComponent<Tint>();
}

void EffectPreviewWindowView::Show() {
    _isShown = true;
    Refresh();
}

void EffectPreviewWindowView::Hide() {
    _isShown = false;
    Refresh();
}

void EffectPreviewWindowView::SetAlphas(float bulletAlpha, float skillAlpha) {
    _bulletAlpha = bulletAlpha;
    _skillAlpha = skillAlpha;
    Refresh();
}

void EffectPreviewWindowView::Refresh() {
    if (_characterMaterialController) {
        // The agent shares the opacity of the normal shot, while the buff shares that of the
        // skill. With 0.5 and 0.2, agent and shot get 0.5, skill shot and buff 0.2.
        _characterMaterialController->SetAlpha(_bulletAlpha);
    }
    RefreshBullet(_normalBullet, _bulletAlpha);
    RefreshBullet(_skillBullet, _skillAlpha);
    RefreshBullet(_buffEffect, _skillAlpha);
}

void EffectPreviewWindowView::RefreshBullet(Ref<Tint> bullet, float alpha) const {
    // Null while the effect is loading, and for good if its model was missing.
    if (bullet) {
        bullet->Opacity = alpha;
        bullet->GetNode()->SetActive(_isShown);
    }
}

} // namespace Quor
