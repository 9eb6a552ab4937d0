#include "scenario/script/adv_dialog_model.h"

#include "base/log.h"
#include "scenario/script/commands.h"

namespace Quor {

namespace {

template <class... Commands>
void RegisterAll(AdvManager& manager) {
    (manager.Register<Commands>(), ...);
}

} // namespace

AdvDialogModel::AdvDialogModel() {
    RegisterAll<MesCommand, MesCcCommand, MesClearCommand, MesShake, MesHideCommand, MesShowCommand, CharaShowCommand,
                CharaHideCommand, CharaPoseCommand, CharaEquipCommand, CharaEmoteCommand, CharaManpuCommand,
                CharaLightCommand, CharaMoveCommand, BgShowCommand, BgHideCommand, BgNameShowCommand,
                EffectShakeCommand, BlindShowCommand, BlindHideCommand, SePlayCommand, SeStopCommand, BgmPlayCommand,
                BgmStopCommand, VoiceCommand, WaitCommand, TMaskCommand, TFingerCommand, TImageCommand, TSaveCommand,
                SkipEnableCommand>(*_advManager);
}

Task<> AdvDialogModel::Run(std::string fileName) {
    const Task<> play = Play(fileName);
    co_await WaitUntil([&] { return IsOpened || play.IsDone(); });
}

Task<> AdvDialogModel::Play(std::string fileName) {
    try {
        co_await _advManager->Initialize(fileName);
        IsOpened = true;
        co_await _advManager->MainLoop();
    } catch (const std::exception& error) {
        Log::Error("The story script " + fileName + " cannot be played: " + error.what());
    }
    _endSubject.Send();
    IsOpened = false;
}

void AdvDialogModel::TutorialLabelJump(const std::string& label) {
    if (!label.empty() && _advManager->LabelJump(label)) {
        NextCommand();
    }
}

void AdvDialogModel::ChoiceLabelJump(const std::string& label) {
    _advManager->LabelJump(label);
    NextCommand();
    IsChoice = false;
}

} // namespace Quor
