#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Quor {

using ScriptTags = std::map<std::string, std::string, std::less<>>;

/// One line of a script. A broken line has no command, and so no effect.
struct ScriptData {
    std::string Command;
    ScriptTags Tags;
    bool IsLabel = false;
    /// For the author: where and why the line is broken.
    std::string LineError;
};

/// Turns a script's text into commands and tags. It knows no command by name.
class ScriptParser {
public:
    /// Throws `FormatError` for a line whose words do not make a command with pairs of keys and values.
    static std::vector<ScriptData> Parse(std::string_view scriptText);
    /// A sample that needs no text.
    static std::vector<ScriptData> TestParse();

private:
    ScriptData ParseLine(std::string_view line);

    // These give the complaint, or nothing for a sound line.
    std::string CheckScriptError(std::string_view line);
    std::string IsSelectStartError();
    std::string IsSelectEndError();
    std::string IsSelectError(std::string_view line);

    int _currentLineNo = 0;
    bool _isSelect = false;
    int _selectCount = 0;
};

} // namespace Quor
