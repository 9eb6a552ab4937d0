/*
 * Keeps two dictionaries in memory, one for game texts and one for interface texts, and answers
 * lookups from them. Load fills a dictionary from a master data table, taking the column of one
 * language and resolving escapes on the way in, so lookups return finished text. Local and remote
 * tables share a dictionary, so for a key in both, the later load wins. Translate serves the text
 * components once InstallTranslator has handed it over.
 */
#include "rules/text/text_manager.h"

#include "base/text.h"
#include "engine/loop/loop.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/tables.h"
#include "protocol/schema/local_texts.h"
#include "protocol/schema/local_ui_texts.h"
#include "protocol/schema/texts.h"
#include "protocol/schema/ui_texts.h"
#include "rules/text/language_utility.h"

#include <fmt/core.h>

#include <cmath>
#include <map>

namespace Quor {

namespace {

using Dictionary = std::map<std::string, std::string, std::less<>>;

// The std::less<> comparator lets find and contains take a string_view without building a string.
Dictionary texts;
Dictionary uiTexts;

void ForgetTexts() {
    texts.clear();
    uiTexts.clear();
}

const Loop::System Run(Loop::Phase::Late, nullptr, ForgetTexts);

std::string LookUp(const Dictionary& dictionary, std::string_view key) {
    if (key.empty()) {
        return {}; // Servers leave out names and descriptions.
    }
    const auto found = dictionary.find(key);
    return found != dictionary.end() ? found->second : fmt::format("NotCorrectKey({})", key);
}

template <class TRoot>
void Load(Dictionary& dictionary, std::string_view language) {
    // Without the table, the entries of earlier loads stay and nothing is retranslated.
    if (!MasterUtility::LoadedTables().Has<TRoot>()) {
        return;
    }
    const int column = LanguageUtility::GetColumnIndex(language);
    for (const auto& row : MasterUtility::GetTable<TRoot>()) {
        dictionary[row.TextKey()] = TextManager::ReplaceEscapeCharacter(LanguageUtility::GetColumnText(row, column));
    }
    // Comes after the loop, so that the new entries are in place when texts are translated again.
    Text::Retranslate();
}

std::string Translate(const std::string& key) {
    // Until interface texts are loaded, a key gives an empty text instead of "NotCorrectKey(...)",
    // even if it names a game text.
    if (!TextManager::IsTextInitilized()) {
        return {};
    }
    // A key in both dictionaries takes the interface text.
    return LookUp(uiTexts.contains(key) ? uiTexts : texts, key);
}

int ToByte(float channel) {
    // Rounds to the nearest step: 0.5 becomes 127.5 and then 128, or 80 in hex.
    return static_cast<int>(std::lround(Clamp01(channel) * 255));
}

} // namespace

std::string TextManager::Get(std::string_view key) {
    return LookUp(texts, key);
}

std::string TextManager::GetUiText(std::string_view key) {
    return LookUp(uiTexts, key);
}

std::string TextManager::GetFixedText(std::string_view wording) {
    return Has(wording) ? Get(wording) : std::string(wording);
}

bool TextManager::Has(std::string_view key) {
    return texts.contains(key);
}

std::string TextManager::GetColorText(Color color, std::string_view text) {
    // Red 1, green 0.5 and blue 0 give "FF8000". Alpha is not used.
    const std::string hex = fmt::format("{:02X}{:02X}{:02X}", ToByte(color.r), ToByte(color.g), ToByte(color.b));
    return Format("COMMON_COLOR_TEXT", hex, text);
}

std::string TextManager::GetColorString(Color color, std::string_view key) {
    // A missing key comes back as the uncoloured "NotCorrectKey(...)".
    return Has(key) ? GetColorText(color, Get(key)) : Get(key);
}

void TextManager::LoadLocal() {
    LoadLocal(LanguageUtility::GetLanguageCode());
}

void TextManager::LoadLocal(std::string_view language) {
    Load<MasterData::LocalTexts>(texts, language);
}

void TextManager::LoadUiTextLocal() {
    LoadUiTextLocal(LanguageUtility::GetLanguageCode());
}

void TextManager::LoadUiTextLocal(std::string_view language) {
    Load<MasterData::LocalUiTexts>(uiTexts, language);
}

void TextManager::LoadRemote() {
    Load<MasterData::Texts>(texts, LanguageUtility::GetLanguageCode());
}

void TextManager::LoadUiTextRemote() {
    Load<MasterData::UiTexts>(uiTexts, LanguageUtility::GetLanguageCode());
}

bool TextManager::IsTextInitilized() {
    return !uiTexts.empty();
}

void TextManager::InstallTranslator() {
    Text::SetTranslator(Translate);
}

std::string TextManager::ReplaceEscapeCharacter(std::string_view textValue) {
    static constexpr std::pair<std::string_view, std::string_view> Escapes[] = {
        {"\\n", "\n"}, {"\\c", ","}, {"\\*", "*"}, {"\\dq", "\""}};
    std::string text(textValue);
    // Turns a written-out `a\cb` into `a,b`. The backslash itself has no escape.
    for (const auto& [escape, character] : Escapes) {
        text = Replace(text, escape, character);
    }
    return text;
}

} // namespace Quor
