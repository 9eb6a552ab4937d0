#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"
#include "protocol/schema/fwd.h"

namespace Quor {

class CharacterPrefabView;
class CharacterTextureView;
class Image;

/// Who stands on the stage, and how. Flat characters ignore all but the key.
struct CharacterLook {
    std::string KeyName;
    /// The face.
    std::string Emote;
    std::string Pose;
    /// The face whose mouth is borrowed.
    std::string Mouth;
};

/// Shows one character, as a live model or as a flat picture, whichever its row names.
class CharacterViewPack final : public Component {
public:
    void Initialize();
    /// Throws for an unknown character or a missing picture.
    Task<> Load(CharacterLook look);
    void HideDisplay();
    void HideObject();

    Task<> FadeIn(float fadeTime);
    Task<> FadeOut(float fadeTime);

    void SetPose(const std::string& pose);
    void ChangeFacial(const std::string& face, const std::string& mouth);
    Task<> SetCharaEquip(bool isEquip);
    Vector3 GetFacePosition() const;

    bool Is2d = true;

private:
    void SetScaleAndPosition(const MasterData::AdvCharacter& row);
    Task<> LoadPrefab(MasterData::AdvCharacter row);
    Task<> LoadCharacterByKeyName(CharacterLook look);

    Ref<CharacterTextureView> _characterTexture;
    Ref<CharacterPrefabView> _characterPrefabRoot;
    FIELDS(_characterTexture, _characterPrefabRoot)

    /// Whose model the texture shows.
    std::string _modelKey;
};

/// A portrait from the game's own pictures.
class CharacterFaceView final : public Kestrel::ViewBase<> {
public:
    void Initialize() { Hide(); }
    void Show();
    void Hide();
    /// An empty key hides it.
    Task<> SetCharacterFace(std::string keyName);

    std::string KeyName;

private:
    Ref<Image> _faceImage;
    FIELDS(_faceImage)
};

} // namespace Quor
