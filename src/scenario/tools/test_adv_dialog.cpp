/*
 * Loads three character previews and then turns typed characters into fades, faces, poses and an
 * emote on them. Update hands each character to Press, which starts the matching action without
 * waiting for it, so a fade can still run while later keys are handled. Loading leaves the third
 * preview hidden, and the cross-fades swap it with the first.
 */
#include "scenario/tools/test_adv_dialog.h"

#include "engine/input/input.h"
#include "engine/ui/layout/rect_transform.h"
#include "scenario/script/adv_const.h"
#include "scenario/stage/ui_prefab_view.h"
#include "widgets/characters/character_texture_view.h"

namespace Quor {

REGISTER_COMPONENT(TestAdvDialogView);

namespace {

using namespace AdvConst;

// Matched by index with the previews in LoadVeyraModel, so both arrays need the same length.
constexpr std::array PreviewVeyraIds = {6, 10, 1};
constexpr float FadeTime = 0.5F;
/// By digit.
constexpr std::array Poses = {AshamedMotion, ConfidentMotion, DefaultMotion,  DissapointMotion, ConfuseMotion,
                              ThinkMotion,   GutsMotion,      PointingMotion, ScaredMotion,     FightMotion};

} // namespace

Task<> TestAdvDialogView::OnOpen() {
    co_await QuorDialogViewBase::OnOpen();
    // Not awaited, so the dialog finishes opening while the models are still loading.
    LoadVeyraModel();
}

Task<> TestAdvDialogView::LoadVeyraModel() {
    const std::array previews = {_characterTexture1, _characterTexture2, _characterTexture3};
    for (std::size_t i = 0; i < previews.size(); ++i) {
        co_await previews[i]->LoadCharacter(PreviewVeyraIds[i]);
        previews[i]->Show();
    }
    // The cross-fade on 'a' goes from the first preview to this one, so it starts out hidden.
    _characterTexture3->Hide();
}

void TestAdvDialogView::Update() {
    QuorDialogViewBase::Update();
    for (const Keystroke& keystroke : Input::Keystrokes()) {
        for (const char key : keystroke.Text) {
            Press(key);
        }
    }
}

void TestAdvDialogView::Press(char key) {
    switch (key) {
    case 'a':
        FadeChange(_characterTexture1, _characterTexture3);
        break;
    case 's':
        FadeChange(_characterTexture3, _characterTexture1);
        break;
    case 'w':
    case 'd':
        _characterTexture2->FadeRawImage(key == 'w' ? 1 : 0, FadeTime, false);
        break;
    case 'z':
    case 'x':
        _characterTexture1->ChangeFacial(key == 'z' ? AngryFace : NormalFace, {});
        break;
    case 'b':
        ShowAngryEmote();
        break;
    case 'n':
        MoveToFace(_emoteIcon2, _characterTexture2);
        break;
    default:
        if (key >= '0' && key <= '9') {
            // The digit is the index: '7' - '0' is 7, which picks PointingMotion.
            _characterTexture1->SetPose(Poses[key - '0']);
        }
    }
}

Task<> TestAdvDialogView::FadeChange(Ref<CharacterTextureView> from, Ref<CharacterTextureView> to) {
    to->Show();
    // Made transparent before the fade, which would otherwise have nothing to fade in from.
    to->RawImageColorChange(Color::White.WithAlpha(0));
    // Left unawaited so that both fades run together. The old preview is hidden only after the new
    // one's fade, which takes the same FadeTime.
    from->FadeRawImage(0, FadeTime, false);
    co_await to->FadeRawImage(1, FadeTime, true);
    from->Hide();
}

Task<> TestAdvDialogView::ShowAngryEmote() {
    MoveToFace(_emoteIcon, _characterTexture1);
    // The prefab has to be the view's current object before it can be played.
    co_await _emoteIconView->GetPrefabAsync("Emote/adv_emote_ang_001.prefab");
    _emoteIconView->PlayAnimationAndParticle();
}

/// The template frames the previews with the face in their middle.
void TestAdvDialogView::MoveToFace(Ref<Node> anchor, Ref<CharacterTextureView> preview) {
    RectTransform::Of(*anchor)->SetScreenPosition(preview->GetComponent<RectTransform>()->ScreenRect().Center());
}

} // namespace Quor
