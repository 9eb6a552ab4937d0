#pragma once

#include "engine/tween/tween.h"
#include "scenario/script/command_const.h"
#include "scenario/stage/character_view_pack.h"

namespace Quor {

class AlphaFade;
class EmoteIconView;

/// Seconds.
struct CharacterFadeTimes {
    float Character = 1;
    float Emote = 1;
};

/// One place on the stage. It shows one character at a time, and changes packs to fade into another.
class CharacterView final : public Kestrel::ViewBase<> {
public:
    /// Leaves it empty and hidden.
    void Initialize();
    void Show();
    void Hide();
    void HideObject();
    Ref<CharacterViewPack> CurrentPack() const { return _characterTextures.at(_index); }

    Task<> SetCharacterAsync(CharacterLook look, CharacterFadeTimes times);
    /// Lets the old character linger behind the new one.
    Task<> CrossFadeWithDelay(CharacterLook look, CharacterFadeTimes times);
    Task<> FadeIn(float duration);
    /// The character has left afterwards.
    Task<> FadeOut(CharacterFadeTimes times);
    void SetLit(bool isLit);

    /// These two throw for a position that has no place.
    void SetPosition(CommandConst::CharacterPosition pos);
    Task<> MovePosition(CommandConst::CharacterPosition pos);
    /// Across the screen and out of it.
    Task<> LineMovePosition(CommandConst::MoveType moveType, float seconds, CharacterLook look);
    Task<> Jump(int times);
    Task<> Bow(int times);
    Task<> EffectShake(float time, float intensity);
    /// Ends a shake early.
    void KillShakeWindow() { _shakeTweener.Kill(); }

    /// An unknown icon only hides the last one.
    Task<> ShowEmote(std::string iconName, float duration);
    Task<> HideEmote(float duration);

    /// Empty while nobody is shown.
    std::string KeyName;
    bool IsFade = false;

private:
    Task<> CrossFade(CharacterLook look, CharacterFadeTimes times);
    Task<> FadeInNextPack(CharacterLook look, CharacterFadeTimes times);
    Task<> Hop(float height, int times);
    void Place(float x, float y);

    std::vector<Ref<CharacterViewPack>> _characterTextures;
    Ref<AlphaFade> _alphaFade;
    Ref<EmoteIconView> _emoteView;
    FIELDS(_characterTextures, _alphaFade, _emoteView)

    std::size_t _index = 0;
    Tween _jumpTweener;
    Tween _shakeTweener;
};

} // namespace Quor
