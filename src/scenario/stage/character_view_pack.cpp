/*
 * Shows a story character through one of two widgets, a rendered model or a flat prefab. `Load`
 * reads the character's row and sets `Is2d`, and the fades, pose, face and weapon calls then
 * branch on that flag, so a load has to come before them. `_modelKey` remembers which model is
 * ready, which lets a change of face or pose reuse it. The portrait class at the end is
 * independent of this and just switches an image.
 */
#include "scenario/stage/character_view_pack.h"

#include "engine/render/world/camera.h"
#include "engine/ui/graphics/image.h"
#include "framework/extensions/number_extensions.h"
#include "masterdata/queries/resources.h"
#include "protocol/schema/adv_characters.h"
#include "scenario/script/adv_const.h"
#include "scenario/stage/ui_prefab_view.h"
#include "widgets/characters/character_texture_view.h"

namespace Quor {

REGISTER_COMPONENT(CharacterViewPack);
REGISTER_COMPONENT(CharacterFaceView);

namespace {

/// Interface units per unit of the model and of the camera's distance.
constexpr float FaceScale = 2.5F;

} // namespace

void CharacterViewPack::Initialize() {
    _characterPrefabRoot->Initialize();
    HideDisplay();
}

// Forgetting the key makes the next load of the same character build the model again instead of
// reusing a hidden one.
void CharacterViewPack::HideDisplay() {
    _modelKey.clear();
    _characterTexture->Hide();
    _characterPrefabRoot->GetNode()->SetActive(false);
}

void CharacterViewPack::HideObject() {
    _characterTexture->HideCharacter();
    _characterPrefabRoot->DestroyObject();
}

Task<> CharacterViewPack::Load(CharacterLook look) {
    const MasterData::AdvCharacter row = MasterUtility::GetAdvCharacterByKeyName(look.KeyName);
    if (!row.IsValid()) {
        throw std::out_of_range("there is no story character " + look.KeyName);
    }
    // Set before the loaders run, because `SetCharaEquip`, `ChangeFacial` and `SetPose` inside
    // them do nothing for a flat character.
    Is2d = !row.CharaPrefab2d().empty();
    GetNode()->SetActive(true);
    SetScaleAndPosition(row);
    co_await (Is2d ? LoadPrefab(row) : LoadCharacterByKeyName(look));
}

// Both values are set outright, not added, so repeated loads do not build up. Only y comes from
// the row, and x stays as it was.
void CharacterViewPack::SetScaleAndPosition(const MasterData::AdvCharacter& row) {
    GetNode()->SetLocalScale(Vector3::One * ThousandthRateToFloat(row.Scale()));
    GetNode()->SetLocalPosition(GetNode()->LocalPosition().WithY(static_cast<float>(row.HeightOffset())));
}

Task<> CharacterViewPack::LoadPrefab(MasterData::AdvCharacter row) {
    HideDisplay();
    if (!co_await _characterPrefabRoot->GetCharacterPrefabAsync(row)) {
        throw std::out_of_range("there is no picture of the story character " + row.Keyname());
    }
    // Also switches the prefab's node back on, which `HideDisplay` turned off above.
    _characterPrefabRoot->PlayAnimationAndParticle();
}

Task<> CharacterViewPack::LoadCharacterByKeyName(CharacterLook look) {
    if (_modelKey == look.KeyName) { // A fresh model would blink.
        SetCharaEquip(false);
        ChangeFacial(look.Emote, look.Mouth);
    } else {
        HideDisplay();
        _characterTexture->Show();
        co_await _characterTexture->LoadCharacterByKeyName(look.KeyName, look.Emote, look.Mouth);
        // Recorded after the load, so a model that failed to load is not mistaken for a ready one.
        _modelKey = look.KeyName;
    }
    // A reused model may still be transparent from `FadeOut`, so its colour and alpha are restored
    // here.
    _characterTexture->RawImageColorChange(Color::White);
    SetPose(look.Pose.empty() ? AdvConst::DefaultMotion : look.Pose);
}

Task<> CharacterViewPack::FadeIn(float fadeTime) {
    if (Is2d) {
        return _characterPrefabRoot->FadeInAwaiter(fadeTime);
    }
    // `Load` leaves the picture opaque, so it must be made transparent first or there would be
    // nothing to fade.
    _characterTexture->RawImageColorChange(Color::White.WithAlpha(0));
    return _characterTexture->FadeRawImage(1, fadeTime, true);
}

Task<> CharacterViewPack::FadeOut(float fadeTime) {
    return Is2d ? _characterPrefabRoot->FadeOutAwaiter(fadeTime) : _characterTexture->FadeRawImage(0, fadeTime, true);
}

void CharacterViewPack::SetPose(const std::string& pose) {
    if (!Is2d) {
        _characterTexture->SetPose(pose);
    }
}

void CharacterViewPack::ChangeFacial(const std::string& face, const std::string& mouth) {
    if (!Is2d) {
        _characterTexture->ChangeFacial(face, mouth);
    }
}

// Finishes at once for a flat character. For a model it works on `_modelKey`, so the model must
// have been loaded.
Task<> CharacterViewPack::SetCharaEquip(bool isEquip) {
    return Is2d ? Task<>() : _characterTexture->LoadAdvWeaponModel(_modelKey, isEquip);
}

// Scales the face's place in the model by the camera's distance. With the camera at z -4 the
// factor is 2.5 * 4 = 10, so a face at height 1.5 gives 15. A flat character has no known face and
// gives the origin.
Vector3 CharacterViewPack::GetFacePosition() const {
    if (Is2d) {
        return {};
    }
    const float distance = std::abs(_characterTexture->CharacterCamera()->GetNode()->LocalPosition().z);
    return _characterTexture->GetFacialPosition() * (FaceScale * distance);
}

void CharacterFaceView::Show() {
    _faceImage->SetEnabled(true);
}

void CharacterFaceView::Hide() {
    _faceImage->SetEnabled(false);
}

// `KeyName` keeps the last portrait's key when an empty one hides the image. Otherwise the task
// ends one frame after the image is switched on.
Task<> CharacterFaceView::SetCharacterFace(std::string keyName) {
    if (keyName.empty()) {
        Hide();
        co_return;
    }
    KeyName = keyName;
    _faceImage->LoadSprite(keyName);
    Show();
    co_await NextFrame();
}

} // namespace Quor
