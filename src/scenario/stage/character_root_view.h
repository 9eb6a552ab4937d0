#pragma once

#include "scenario/stage/character_view.h"

namespace Quor {

/// The characters' layer of the stage. It hands each request to the slot of a position, of a layer number from 1, or
/// of the character with a key. A request for somebody who is not on the stage finishes at once.
class CharacterRootView final : public Kestrel::ViewBase<> {
public:
    using CharacterPosition = CommandConst::CharacterPosition;

    void Initialize();
    void ClearCharaKey();
    void HideObject();

    Task<> ShowCharacter(CharacterLook look, CharacterPosition pos);
    Task<> HideCharacter(const std::string& keyName);
    Task<> LineMoveCharacter(const CharacterLook& look, CommandConst::MoveType moveType, float seconds,
                             CharacterPosition pos);
    Task<> MoveCharacter(const std::string& keyName, CharacterPosition pos);
    Task<> JumpCharacter(const std::string& keyName, int times);
    Task<> BowCharacter(const std::string& keyName, int times);
    Task<> EffectShake(float time, float intensity);

    void SetCharacterPose(const std::string& chara, const std::string& pose);
    Task<> SetCharaEquip(const std::string& chara, bool isWeapon);
    void FaceAction(const std::string& chara, const std::string& face, const std::string& mouth);
    Task<> SetEmote(const std::string& charaName, const std::string& iconName, bool isShow = true);

    /// Lights the speaker, in front of the others, and greys those.
    void ActiveCharacter(const std::string& keyName);
    void LightCharacter(const std::string& keyName, bool light);

    Task<> ShowLayer(int layer);
    Task<> HideLayer(int layer);
    bool GetLayerIsFade(int layer) const { return Layer(layer)->IsFade; }

private:
    Ref<CharacterView> Layer(int layer) const { return _characterViews.at(layer - 1); }
    Ref<CharacterView> SlotAt(CharacterPosition pos) const;
    Ref<CharacterView> SlotOf(const std::string& keyName) const;

    /// Centre, left, right, and one for whoever passes by.
    std::vector<Ref<CharacterView>> _characterViews;
    FIELDS(_characterViews)

    CharacterFadeTimes _fadeTimes;
};

} // namespace Quor
