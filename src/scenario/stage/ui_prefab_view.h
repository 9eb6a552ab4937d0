#pragma once

#include "engine/engine.h"
#include "engine/math/color.h"
#include "engine/ui/canvas.h"
#include "framework/core/view_base.h"
#include "protocol/schema/fwd.h"

#include <map>

namespace Quor {

/// Shows one template at a time, loaded by address and kept for the next time.
class UIPrefabView : public Kestrel::ViewBase<> {
public:
    void Initialize();
    /// Makes it the current object, which keeps still until it is played. Empty when there is none.
    Task<Ref<Node>> GetPrefabAsync(std::string path);
    Ref<Node> ChildPrefab() const { return _childPrefab; }

    void PlayAnimationAndParticle();
    void StopAnimationAndParticle();

    /// Fades out, and then hides the current object.
    Task<> FadeOut(float fadeTime);
    /// These two start from fully shown and fully hidden, whatever the view is.
    Task<> FadeOutAwaiter(float fadeTime) { return Fade(1, 0, fadeTime); }
    Task<> FadeInAwaiter(float fadeTime) { return Fade(0, 1, fadeTime); }
    void ChangeColor(Color color);
    void DestroyObject();

protected:
    /// Holds the objects.
    Ref<CanvasGroup> _characterPrefabRoot;

private:
    Task<> Fade(float from, float to, float fadeTime);
    void SetConfig();

    FIELDS(_characterPrefabRoot)

    Ref<Node> _childPrefab;
    std::map<std::string, Ref<Node>> _cachePrefabDic;
};

/// A character who is a flat picture.
class CharacterPrefabView final : public UIPrefabView {
public:
    Task<Ref<Node>> GetCharacterPrefabAsync(const MasterData::AdvCharacter& advChara);
};

/// The mark beside a character's face, which scripts call "manpu".
class EmoteIconView final : public UIPrefabView {
public:
    /// Loads the icon of that key and puts it in place. Empty for an unknown key.
    Task<Ref<Node>> GetEmotePrefabAsync(std::string iconName, Vector3 facePosition);
    void SetEmotePos(Vector3 position) { GetNode()->SetLocalPosition(position); }
    Task<> Show();
    void HideEmote();
};

} // namespace Quor
