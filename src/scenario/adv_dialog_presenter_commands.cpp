/*
 * Connects script commands to the view. On subscribes an action to the model's stream for one
 * command type, and the Bind methods, called once from SubInitialize, list the actions by subject.
 * Most actions just pass the arguments on; the view decides whether the script must wait, by
 * taking a hold. The message and wait commands also touch the presenter's own state.
 */
#include "scenario/adv_dialog_presenter.h"

#include "scenario/adv_dialog_view.h"
#include "scenario/script/adv_dialog_model.h"
#include "scenario/script/commands.h"
#include "scenario/stage/sound_view.h"

namespace Quor {

template <class Command, class Action>
void AdvDialogPresenter::On(Action action) {
    // The subscription is tied to the presenter, and the action receives the arguments of its own
    // command type.
    _model->GetCommandOvserver<Command>().Subscribe(this,
                                                    [action](const typename Command::Argument& args) { action(args); });
}

void AdvDialogPresenter::BindMessageCommands() {
    const Ref<AdvDialogView> view = View();
    On<MesCommand>([=, this](const auto& args) {
        view->SetMessage(args.Text);
        // Auto mode derives its reading pause from this. The raw text is counted in UTF-16 units,
        // so a written-out `\n` counts as two.
        _currentTextLengthForWaitTime = Utf16Length(args.Text);
    });
    On<MesCcCommand>([=](const auto& args) { view->SetMessageWindow(args.Chara, args.IsLight); });
    On<MesClearCommand>([=](const auto&) { view->ClearMessageWindow(); });
    // A shake command during a running shake stops it instead of starting another.
    On<MesShake>([=](const auto& args) { view->ShakeMessageWindow(args.IsSync, args.During, args.Size); });
}

void AdvDialogPresenter::BindCharacterCommands() {
    const Ref<AdvDialogView> view = View();
    // Showing, moving and hiding go through the view, which holds the script until they are done.
    // Light, pose and equipment go straight to the characters and take no hold.
    const Ref<CharacterRootView> cast = view->CharaRootView();
    On<CharaShowCommand>(
        [=](const auto& args) { view->ShowCharacter({args.Chara, args.Emote, args.Pose, args.Mouth}, args.Position); });
    On<CharaMoveCommand>([=](const auto& args) {
        // The command carries no mouth, so that part of the look is left empty.
        view->LineMoveCharacter({args.Chara, args.Emote, args.Pose, {}}, args.MoveType, args.Speed);
    });
    On<CharaHideCommand>([=](const auto& args) { view->HideCharacter(args.Chara); });
    On<CharaEmoteCommand>([=](const auto& args) { view->FaceAction(args.Chara, args.Emote, args.Mouth); });
    On<CharaLightCommand>([=](const auto& args) { cast->LightCharacter(args.Chara, args.Light != 0); });
    On<CharaPoseCommand>([=](const auto& args) { cast->SetCharacterPose(args.Chara, args.Pose); });
    On<CharaEquipCommand>([=](const auto& args) { cast->SetCharaEquip(args.Chara, args.IsWeapon); });
    On<CharaManpuCommand>([=](const auto& args) { view->SetEmote(args.Chara, args.Manpu); });
}

void AdvDialogPresenter::BindStageCommands() {
    const Ref<AdvDialogView> view = View();
    // A wait goes on by itself: ShowWait calls NextCommand when the time is up, and until then its
    // hold stops a tap from going on.
    On<WaitCommand>([=, this](const auto& args) { view->ShowWait(args.Time, [this] { _model->NextCommand(); }); });
    On<BlindShowCommand>([=](const auto& args) { view->BlindShow(args.View, args.FadeTime, args.Color); });
    On<BlindHideCommand>([=](const auto& args) { view->BlindHide(args.FadeTime); });
    // Background changes take no hold in the view, unlike the blinds above, so a cross fade does
    // not block a tap.
    On<BgShowCommand>([=](const auto& args) { view->SetBg(args.BgKeyName, args.FadeTime); });
    On<BgHideCommand>([=](const auto&) { view->HideBg(); });
    // Takes effect only if the command's language is the player's.
    On<BgNameShowCommand>([=](const auto& args) { view->SetBgNameText(args.Language, args.Text); });
    On<EffectShakeCommand>(
        [=](const auto& args) { view->EffectShake(args.IsSync, args.During, args.Intensity, args.Range); });
}

void AdvDialogPresenter::BindSoundCommands() {
    const Ref<AdvDialogView> view = View();
    On<SePlayCommand>([=](const auto& args) { view->PlaySe(args.Id, args.IsLoop, args.IsSync); });
    On<VoiceCommand>([=](const auto& args) { view->PlayVoice(args.Id, args.IsSync); });
    // The stop and music commands call SoundView directly, without a hold, so nothing waits for a
    // music fade.
    On<SeStopCommand>([](const auto&) { SoundView::StopSe(); });
    On<BgmPlayCommand>([](const auto& args) { SoundView::PlayBgm(args.Id); });
    On<BgmStopCommand>([](const auto& args) { SoundView::StopBgm(args.Fade); });
}

} // namespace Quor
