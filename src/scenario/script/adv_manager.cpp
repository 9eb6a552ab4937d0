/*
 * Turns a script's text into a flat play list and steps through it. Parse makes an entry for each
 * pair of a line and a matching command, so commands must be registered before it runs. Each
 * command publishes its arguments to observers, who steer play through the flags and the line
 * index that MainLoop reads.
 */
#include "scenario/script/adv_manager.h"

#include "framework/assets/remote_asset_utility.h"
#include "rules/text/language_utility.h"
#include "scenario/script/commands.h"

namespace Quor {

Task<> AdvManager::Initialize(std::string scriptName) {
    _isExit = false;
    Parse(co_await LoadScript(scriptName));
}

Task<std::string> AdvManager::LoadScript(std::string scriptName) {
    using Kestrel::RemoteAssetUtility;
    const auto script =
        co_await RemoteAssetUtility::GetAsset<TextAsset>(std::string(ScnarioScriptPath) + scriptName + ".txt");
    if (!script) {
        throw std::runtime_error("there is no such script");
    }
    RemoteAssetUtility::ReleaseAsset(script);
    co_return script->Text;
}

void AdvManager::Parse(std::string_view script) {
    _playCommands.clear();
    _labels.clear();
    for (const ScriptData& line : ScriptParser::Parse(script)) {
        for (const auto& [type, command] : _commands) {
            if (command->Command() != line.Command) {
                continue;
            }
            if (const Info info{command, line.Tags}; ChackLanguage(info)) {
                _playCommands.push_back(info);
            }
        }
        // A label holds the index of the entry before it: -1 at the top, 2 after three entries.
        // The loop's increment then lands on the entry behind the label.
        if (line.IsLabel && !_labels.emplace(line.Command, std::ssize(_playCommands) - 1).second) {
            throw FormatError("the label " + line.Command + " is defined twice");
        }
    }
}

bool AdvManager::ChackLanguage(const Info& info) {
    // A message without a `lang` tag counts as "ja", and is dropped under another language.
    const bool isMessage = dynamic_cast<const MesCommand*>(info.Command.get()) != nullptr;
    return !isMessage || MesArgument{info.Args}.Language == LanguageUtility::GetLanguageCode();
}

Task<> AdvManager::MainLoop() {
    for (_lineCount = 0; _lineCount < std::ssize(_playCommands); ++_lineCount) {
        const std::shared_ptr<ICommand> command = _playCommands[_lineCount].Command;
        command->SetArguments(_playCommands[_lineCount].Args);
        // Set before the run, so that a NextCommand made during Run is kept. Set afterwards, it
        // would undo that release.
        _isWaitNext = true;
        command->Run();
        if (_isExit) {
            break;
        }
        if (command->IsWaitView()) {
            co_await WaitUntil([this] { return !_isWaitNext || _isExit; });
        }
    }
}

bool AdvManager::LabelJump(const std::string& label) {
    const auto found = _labels.find(label);
    if (found != _labels.end()) {
        _lineCount = found->second;
    }
    return found != _labels.end();
}

} // namespace Quor
