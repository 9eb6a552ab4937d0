/*
 * Reads a script line by line into entries of a command word and its tags. Each line first passes
 * the checks for punctuation and select blocks; a complaint there yields an entry with nothing but
 * its error, and reading goes on. A sound line is cut into words and paired into tags, where a
 * FormatError ends the whole parse. The line number and the select state live in the parser that
 * each Parse call creates, so lines must be read in order, and calls do not affect one another.
 */
#include "scenario/script/script_parser.h"

#include "base/format.h"
#include "base/text.h"
#include "scenario/script/command_const.h"

#include <algorithm>

namespace Quor {

using namespace CommandConst;

namespace {

using Tokens = std::vector<std::string>;

// A language line is `command lang <code> <key> <words...>`.
constexpr std::size_t LangIndex = 1;
constexpr std::size_t LangTextIndex = 4;
constexpr int MostChoices = 2;

// `[mes text="Hi"]` becomes `mes`, `text`, `Hi`. Quotes turn into spaces like the other marks, so
// they do not hold a value together, and an empty value leaves no word at all.
Tokens Tokenize(std::string_view line) {
    std::string words(line);
    std::ranges::replace_if(words, [](char c) { return SplitCharacters.find(c) != std::string_view::npos; }, ' ');
    return Split(words, ' ', EmptyPieces::Remove);
}

bool CheckNextLine(std::string_view line) {
    return !line.empty() && line.front() != CommentStart;
}

bool CheckLang(const Tokens& tokens) {
    // Only a `lang` tag in first place makes a language line. Anywhere else it is read as an
    // ordinary pair.
    return tokens.size() > LangIndex && tokens[LangIndex] == "lang";
}

/// A plain space would split a value, so scripts write a full-width one.
void AddTag(ScriptTags& tags, const std::string& key, std::string_view value) {
    if (!tags.emplace(key, Replace(value, "　", " ")).second) {
        throw FormatError("the tag " + key + " is given twice");
    }
}

ScriptTags ConvertLine(const Tokens& tokens) {
    // A command and whole pairs make an odd count: `mes text Hi` has three words.
    if (tokens.size() % 2 == 0) {
        throw FormatError(tokens.empty() ? "there is no command" : "the tag " + tokens.back() + " has no value");
    }
    ScriptTags tags;
    for (std::size_t key = 1; key < tokens.size(); key += 2) {
        AddTag(tags, tokens[key], tokens[key + 1]);
    }
    return tags;
}

// `mes lang en text Good day` gives `lang` as "en" and `text` as "Good day ", with the last space
// kept. Four words pass, with an empty text.
ScriptTags LangCommond(const Tokens& tokens) {
    if (tokens.size() < LangTextIndex) {
        throw FormatError("a language line needs a language and one more tag");
    }
    std::string text;
    for (std::size_t word = LangTextIndex; word < tokens.size(); ++word) {
        text += tokens[word] + ' ';
    }
    ScriptTags tags;
    AddTag(tags, tokens[LangIndex], tokens[LangIndex + 1]);
    AddTag(tags, tokens[LangTextIndex - 1], text);
    return tags;
}

std::string CheckPunctuation(std::string_view line) {
    const auto count = [line](char mark) { return std::ranges::count(line, mark); };
    // Each `=` needs two quotes, so text="a=b" is refused: two `=` but only two quotes.
    if (count('=') > 0 && count('"') != 2 * count('=')) {
        return "=または\"の過不足があります";
    }
    if (count('[') != count(']')) {
        return "[ ]の形で閉じられていません";
    }
    for (const std::string_view forbidden : ErrorCharacters) {
        if (Contains(line, forbidden)) {
            return std::string(forbidden) + "　規約違反の全角区切り文字が含まれています";
        }
    }
    return {};
}

} // namespace

std::vector<ScriptData> ScriptParser::Parse(std::string_view scriptText) {
    ScriptParser parser;
    std::vector<ScriptData> entries;
    try {
        for (const std::string& line : SplitLines(scriptText)) {
            // Counted before the line is skipped or read, so comment lines count too and an error
            // names the line that failed.
            ++parser._currentLineNo;
            if (CheckNextLine(line)) {
                entries.push_back(parser.ParseLine(line));
            }
        }
    } catch (const FormatError& error) {
        throw FormatError(Format("line {0}: {1}", parser._currentLineNo, std::string(error.what())));
    }
    return entries;
}

std::vector<ScriptData> ScriptParser::TestParse() {
    return {
        {.Command = "mes", .Tags = {{"text", "あいうえお"}}},
        {.Command = "mes", .Tags = {{"text", "かきくけこ"}}},
        {.Command = "mes_cc", .Tags = {{"chara", "kaelis"}, {"name", "kaelis"}}},
        {.Command = "mes", .Tags = {{"text", "さしすせそ"}}},
    };
}

ScriptData ScriptParser::ParseLine(std::string_view line) {
    if (const std::string alert = CheckScriptError(line); !alert.empty()) {
        return {.LineError = Format("line {0}: {1}", _currentLineNo, alert)};
    }
    const Tokens tokens = Tokenize(line);
    ScriptTags tags = CheckLang(tokens) ? LangCommond(tokens) : ConvertLine(tokens);
    // An empty word list has already thrown in ConvertLine, so there is a first word here.
    return {.Command = tokens.front(), .Tags = std::move(tags), .IsLabel = line.front() == LabelStart};
}

std::string ScriptParser::CheckScriptError(std::string_view line) {
    // Comes first, so a line refused here leaves the select state as it was.
    if (std::string alert = CheckPunctuation(line); !alert.empty()) {
        return alert;
    }
    if (Contains(line, SelectStartCommandString)) {
        return IsSelectStartError();
    }
    if (Contains(line, SelectEndCommandString)) {
        return IsSelectEndError();
    }
    return _isSelect ? IsSelectError(line) : std::string();
}

std::string ScriptParser::IsSelectStartError() {
    if (_isSelect) {
        return " select処理が終了してません";
    }
    _isSelect = true;
    _selectCount = 0;
    return {};
}

std::string ScriptParser::IsSelectEndError() {
    _isSelect = false;
    return _selectCount == 0 ? " choiceコマンドを設定してません" : "";
}

std::string ScriptParser::IsSelectError(std::string_view line) {
    // After two choices, any line but an end mark closes the block. The complaint thus comes once,
    // and later lines are read normally.
    if (_selectCount >= MostChoices) {
        _isSelect = false;
        return " select処理終了コマンドが見つかりません";
    }
    if (!Contains(line, ChoiceCommandString)) {
        return " select内にはchoiceコマンドのみ配置できます";
    }
    ++_selectCount;
    return {};
}

} // namespace Quor
