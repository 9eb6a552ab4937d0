/*
 * Declares a keyboard-driven dialog around three character previews and two anchors for emotes.
 * Opening it starts the loading, and from then on Update passes typed characters to Press, which
 * calls the rest.
 */
#pragma once

#include "app/dialogs/quor_dialog_view.h"

namespace Quor {

class CharacterTextureView;
class EmoteIconView;

struct TestAdvDialogParameter : DialogParameterBase {};

/// For developers: tries fades, faces, poses and an emote on three models, from the keyboard. Nothing opens it.
class TestAdvDialogView final : public QuorDialogViewBase<TestAdvDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/story/test_adv_dialog";

private:
    Task<> OnOpen() override;
    void Update() override;

    Task<> LoadVeyraModel();
    void Press(char key);
    Task<> FadeChange(Ref<CharacterTextureView> from, Ref<CharacterTextureView> to);
    Task<> ShowAngryEmote();
    static void MoveToFace(Ref<Node> anchor, Ref<CharacterTextureView> preview);

    Ref<CharacterTextureView> _characterTexture1;
    Ref<CharacterTextureView> _characterTexture2;
    // Hidden after loading, as the counterpart that cross-fades with the first.
    Ref<CharacterTextureView> _characterTexture3;
    // Moved onto the first preview's face before the emote plays.
    Ref<Node> _emoteIcon;
    // Moved onto the second preview's face, with no prefab loaded for it.
    Ref<Node> _emoteIcon2;
    Ref<EmoteIconView> _emoteIconView;
    FIELDS(_characterTexture1, _characterTexture2, _characterTexture3, _emoteIcon, _emoteIcon2, _emoteIconView)
};

} // namespace Quor
