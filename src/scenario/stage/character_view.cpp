/*
 * Runs one standing place on the stage on top of several interchangeable packs, with `_index`
 * picking the pack in use. The place has a fade of its own, used when somebody arrives at or
 * leaves an empty place, while replacing a visible character advances to the next pack and fades
 * that pack alone. `KeyName` together with the place's alpha decides which of the two happens.
 * Moves, hops and shakes act on the node of the whole place, so they carry packs and emote along.
 */
#include "scenario/stage/character_view.h"

#include "app/fade/alpha_fade.h"
#include "framework/extensions/ui_extensions.h"
#include "scenario/stage/story_shake.h"
#include "scenario/stage/ui_prefab_view.h"

namespace Quor {

REGISTER_COMPONENT(CharacterView);

using CommandConst::CharacterPosition;

namespace {

// The slots rest on the origin of their parent.
constexpr std::array PosXList = {0.0F, -188.0F, 188.0F, -125.0F, 125.0F};
/// Where a line move of each `MoveType` ends. It starts opposite.
constexpr std::array<Vector3, 4> LineMoveEnds = {{{512, 0, 0}, {-512, 0, 0}, {0, -1024, 0}, {0, 1024, 0}}};
constexpr CharacterFadeTimes LineMoveFades{0.1F, 0.1F};
constexpr float SlideTime = 1;
constexpr float JumpPos = 18.75F;
constexpr float MoveTime = 0.3F;
constexpr float CrossDelayPer = 0.5F;

// A negative position becomes a huge index in the cast, so the one comparison rejects both ends.
// Position 1 gives -188 and position 5 throws.
float XOf(CharacterPosition pos) {
    const auto index = static_cast<std::size_t>(pos);
    if (index >= PosXList.size()) {
        throw std::out_of_range("nobody can stand at position " + std::to_string(static_cast<int>(pos)));
    }
    return PosXList[index];
}

} // namespace

// The tweens are killed first, since one still running would move the node or change its alpha
// after the reset. `_index` may stay where it is because every pack is emptied.
void CharacterView::Initialize() {
    Tweens::KillAll(this);
    _alphaFade->KillTweener();
    for (const Ref<CharacterViewPack>& pack : _characterTextures) {
        pack->Initialize();
    }
    _emoteView->Initialize();
    KeyName.clear();
    Place(0, 0);
    Hide();
}

void CharacterView::Show() {
    _alphaFade->SetAlpha(1);
    GetNode()->SetActive(true);
}

// `KeyName` survives this, but the alpha of 0 makes the next `SetCharacterAsync` treat the place
// as empty and fade the whole place in.
void CharacterView::Hide() {
    _alphaFade->SetAlpha(0);
    GetNode()->SetActive(false);
}

void CharacterView::HideObject() {
    for (const Ref<CharacterViewPack>& pack : _characterTextures) {
        pack->HideObject();
    }
    _emoteView->DestroyObject();
}

// Cross-fades only when a different character is visible. The same key, an empty place or an alpha
// of 0 reloads the current pack instead. There the name changes after the load, so a load that
// throws leaves the old name standing.
Task<> CharacterView::SetCharacterAsync(CharacterLook look, CharacterFadeTimes times) {
    if (!KeyName.empty() && KeyName != look.KeyName && _alphaFade->Alpha() != 0) {
        co_await CrossFade(look, times);
        co_return;
    }
    co_await CurrentPack()->Load(look);
    KeyName = look.KeyName;
    co_await FadeIn(times.Character);
}

Task<> CharacterView::CrossFade(CharacterLook look, CharacterFadeTimes times) {
    CurrentPack()->HideDisplay();
    return FadeInNextPack(look, times);
}

Task<> CharacterView::CrossFadeWithDelay(CharacterLook look, CharacterFadeTimes times) {
    const Ref<CharacterViewPack> old = CurrentPack();
    co_await FadeInNextPack(look, times);
    co_await Delay(times.Character * CrossDelayPer);
    co_await old->FadeOut(times.Character);
    old->HideDisplay();
}

Task<> CharacterView::FadeInNextPack(CharacterLook look, CharacterFadeTimes times) {
    // Wraps around, so two packs alternate 0, 1, 0. There must be at least one pack.
    _index = (_index + 1) % _characterTextures.size();
    // Empty during the load, so if that throws, the next `SetCharacterAsync` loads straight into
    // this pack instead of cross-fading from a character who never appeared.
    KeyName.clear();
    co_await CurrentPack()->Load(look);
    KeyName = look.KeyName;
    // Not awaited, so the emote's own duration does not hold up the character's fade.
    HideEmote(times.Emote);
    co_await CurrentPack()->FadeIn(times.Character);
}

Task<> CharacterView::FadeIn(float duration) {
    IsFade = true;
    GetNode()->SetActive(true);
    co_await _alphaFade->FadeIn({}, duration);
    IsFade = false;
}

// The pack is emptied and the node switched off only after the wait, or the character would vanish
// before fading.
Task<> CharacterView::FadeOut(CharacterFadeTimes times) {
    IsFade = true;
    co_await _alphaFade->FadeOut({}, times.Character);
    IsFade = false;
    CurrentPack()->HideDisplay();
    GetNode()->SetActive(false);
    _emoteView->HideEmote();
    KeyName.clear();
}

// Tints all the packs, not just the current one, because two can be visible during a delayed
// cross-fade and the next one should match.
void CharacterView::SetLit(bool isLit) {
    for (const Ref<CharacterViewPack>& pack : _characterTextures) {
        isLit ? SceneObjectExtensions::DefaultWithChildren(pack->GetNode())
              : SceneObjectExtensions::GrayoutWithChildren(pack->GetNode());
    }
}

void CharacterView::Place(float x, float y) {
    GetNode()->SetLocalPosition({x, y, 0});
}

void CharacterView::SetPosition(CharacterPosition pos) {
    Place(XOf(pos), 0);
}

Task<> CharacterView::MovePosition(CharacterPosition pos) {
    co_await Tweens::MoveX(this, GetNode(), XOf(pos), SlideTime, Space::Local);
}

Task<> CharacterView::LineMovePosition(CommandConst::MoveType moveType, float seconds, CharacterLook look) {
    // Type 0 runs from x -512 to 512, and type 2 from y 1024 down to -1024. A type outside the
    // table throws before anything has moved.
    const Vector3 end = LineMoveEnds.at(static_cast<std::size_t>(moveType));
    Place(-end.x, -end.y);
    co_await SetCharacterAsync(look, LineMoveFades);
    // `SetCharacterAsync` switches the place on only when it fades the whole place, so the
    // cross-fade path depends on this line.
    GetNode()->SetActive(true);
    co_await Tweens::Move(this, GetNode(), end, seconds, Space::Local);
    GetNode()->SetActive(false);
    Place(0, 0);
}

Task<> CharacterView::Jump(int times) {
    return Hop(JumpPos, times);
}

Task<> CharacterView::Bow(int times) {
    return Hop(-JumpPos, times);
}

// Jumps to the position it already has, so it lands where it began, and a negative height dips
// instead. Three hops take 0.9 seconds. The running hop is killed and y set to 0 first, otherwise
// a hop cut off in the air would become the new ground.
Task<> CharacterView::Hop(float height, int times) {
    _jumpTweener.Kill();
    Place(GetNode()->LocalPosition().x, 0);
    const float seconds = MoveTime * static_cast<float>(times);
    _jumpTweener = Tweens::Jump(this, GetNode(), GetNode()->LocalPosition(), height, times, seconds, Space::Local)
                       .SetEase(Ease::Linear);
    return _jumpTweener;
}

Task<> CharacterView::EffectShake(float time, float intensity) {
    // The shake remembers the position it starts from and returns there, so a height left over
    // from a hop has to go first.
    Place(GetNode()->LocalPosition().x, 0);
    _shakeTweener = StoryShake::Once(this, GetNode(), time, intensity);
    return _shakeTweener;
}

Task<> CharacterView::ShowEmote(std::string iconName, float duration) {
    _emoteView->HideEmote();
    co_await _emoteView->FadeOutAwaiter(duration);
    // The face position is read after the wait, from whichever pack is current by then. A null
    // icon ends the call with nothing shown.
    if (co_await _emoteView->GetEmotePrefabAsync(iconName, CurrentPack()->GetFacePosition())) {
        co_await _emoteView->Show();
    }
}

Task<> CharacterView::HideEmote(float duration) {
    return _emoteView->FadeOut(duration);
}

} // namespace Quor
