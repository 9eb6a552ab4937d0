#pragma once

#include "framework/assets/asset_handle.h"
#include "widgets/characters/character_texture_view.h"

namespace Quor {

class CharacterMaterialController;
class EffectPreviewSet;
class Tint;

/// An agent on a floor with a shot, a skill's shot and a buff. What fails to load is left out.
class EffectPreviewWindowView final : public CharacterTextureView {
public:
    Task<> LoadPreviewModel();

    // These hold for what is still loading too, so nobody has to wait for the load.
    void Show() override;
    void Hide() override;
    /// The agent fades with its shots, as in battle.
    void SetAlphas(float bulletAlpha, float skillAlpha);

private:
    Task<Ref<Tint>> CreateBullet(Kestrel::LoadHandle<Ref<Node>> model, Ref<Node> area);
    void Refresh();
    void RefreshBullet(Ref<Tint> bullet, float alpha) const;

    Ref<EffectPreviewSet> _setPrefab;
    FIELDS(_setPrefab)

    Ref<CharacterMaterialController> _characterMaterialController;
    Ref<Tint> _normalBullet;
    Ref<Tint> _skillBullet;
    Ref<Tint> _buffEffect;
    float _bulletAlpha = 1;
    float _skillAlpha = 1;
    bool _isShown = false;
};

} // namespace Quor
