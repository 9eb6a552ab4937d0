#pragma once

#include "base/ordered_map.h"
#include "engine/engine.h"
#include "scenario/script/command.h"

#include <memory>
#include <typeindex>

namespace Quor {

/// Loads one script at a time and plays it line by line.
class AdvManager final : public Object {
public:
    static constexpr std::string_view ScnarioScriptPath = "Scenarios/";

    /// Commands that share a name run in the order of their registration.
    template <class T>
    void Register() {
        _commands.Add(typeid(T), std::make_shared<T>());
    }
    const OrderedMap<std::type_index, std::shared_ptr<ICommand>>& Commands() const { return _commands; }

    /// Throws when the script cannot be loaded or parsed.
    Task<> Initialize(std::string scriptName);
    void Parse(std::string_view script);
    /// Ends with the script, or with the line after an `Exit`. Throws at a tag that does not convert.
    Task<> MainLoop();

    /// Releases the line that waits.
    void NextCommand() { _isWaitNext = false; }
    /// Play goes on behind the label once the current line is done.
    bool LabelJump(const std::string& label);
    void Exit() { _isExit = true; }

private:
    struct Info {
        std::shared_ptr<ICommand> Command;
        ScriptTags Args;
    };

    static Task<std::string> LoadScript(std::string scriptName);
    static bool ChackLanguage(const Info& info);

    OrderedMap<std::type_index, std::shared_ptr<ICommand>> _commands;
    std::vector<Info> _playCommands;
    /// The index of the last entry before each label.
    std::map<std::string, int> _labels;
    int _lineCount = 0;
    bool _isWaitNext = true;
    bool _isExit = false;
};

} // namespace Quor
