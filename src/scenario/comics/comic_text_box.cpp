#include "scenario/comics/comic_text_box.h"

#include "base/format.h"
#include "base/text.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/constants.h"
#include "masterdata/queries/resources.h"
#include "protocol/schema/comic_texts.h"
#include "rules/text/language_utility.h"
#include "scenario/comics/comic_transform_settings.h"

#include <algorithm>
#include <cmath>

namespace Quor {

REGISTER_COMPONENT(ComicTextBox);
REGISTER_COMPONENT(ComicContentsView);

namespace {

constexpr std::string_view RotateTag = "<rotate=90>";
constexpr const char* LineHeightTagFormat = "<line-height={0}%>";
constexpr const char* NonRotateTagFormat = "<rotate=0>{0}</rotate><rotate=90>";
constexpr const char* VOffsetTagFormat = "<voffset={1}em>{0}</voffset>";
constexpr std::string_view ReadingAidGap = "　 ";
constexpr int PlainLineHeight = 100;
constexpr int ReadingAidLineHeight = 175;

/// Cuts them out of the text, and leaves a gap for each.
std::vector<std::string> TakeReadingAids(std::string& text) {
    std::vector<std::string> aids;
    for (std::size_t open = text.find('{'); open != std::string::npos; open = text.find('{', open)) {
        const std::size_t close = text.find('}', open);
        if (close == std::string::npos) {
            break;
        }
        aids.push_back(text.substr(open + 1, close - open - 1));
        text.replace(open, close - open + 1, ReadingAidGap);
    }
    return aids;
}

} // namespace

void ComicContentsView::Initialize(int comicId) {
    const std::vector<MasterData::ComicText> rows = MasterUtility::GetComicTextList(comicId);
    for (int i = 0; i < _textRoot->ChildCount() && i < std::ssize(rows); ++i) {
        _textRoot->Child(i)->GetComponentInChildren<ComicTextBox>()->Initialize(rows[i]);
    }
}

bool ComicContentsView::IsExitComitTransformParameter(const std::string& language) const {
    return std::ranges::any_of(_textRoot->GetComponentsInChildren<ComicTransformSettings>(),
                               [&](const auto& box) { return box->IsExitComitTransformParameter(language); });
}

Ref<ComicTransformSettings> ComicTextBox::GetComicTransformSettings() {
    return _textComponent->GetNode()->GetOrAddComponent<ComicTransformSettings>();
}

void ComicTextBox::Initialize(const MasterData::ComicText& comicText) {
    SetComicTransForm();
    ScaleFont(comicText.FontScale());
    _text = Replace(LanguageUtility::GetLanguageText(comicText, LanguageUtility::GetLanguageCode()), "\\n", "\n");
    _isInitialized = true;
    ConvertWriting();
}

void ComicTextBox::Initialize(const std::string& text) {
    _text = text;
    _isInitialized = true;
    _textComponent->SetText(_isVerticalWriting ? ConvertVertical(text) : text);
}

void ComicTextBox::ToggleIsVerticalWriting() {
    GetComicTransformSettings()->GetCurrentComitTransformParameter().IsVertical = !_isVerticalWriting;
    SetComicTransForm();
    ConvertWriting();
}

void ComicTextBox::SetComicTransForm() {
    const Ref<ComicTransformSettings> settings = GetComicTransformSettings();
    _isVerticalWriting = settings->GetCurrentComitTransformParameter().IsVertical;
    settings->ChangeAxis();
}

void ComicTextBox::ScaleFont(int perMille) {
    float size = GetComicTransformSettings()->GetCurrentComitTransformParameter().Placement().FontSize;
    if (size == 0) {
        size = static_cast<float>(MasterUtility::GetConstInt("default_comic_text_font_size_ja"));
    }
    _textComponent->SetFontSize(std::ceil(size * static_cast<float>(perMille) / 1000));
}

void ComicTextBox::ConvertWriting() {
    if (!_isInitialized) {
        return;
    }
    if (_text.empty()) {
        _text = _textComponent->GetText();
    }
    std::string shown = _isVerticalWriting ? ConvertVertical(_text) : ConvertSide(_text);
    const std::vector<std::string> aids = TakeReadingAids(shown);
    _textComponent->SetText(Format(LineHeightTagFormat, aids.empty() ? PlainLineHeight : ReadingAidLineHeight) + shown);
    ShowReadingAids(aids);
}

void ComicTextBox::ShowReadingAids(const std::vector<std::string>& aids) {
    std::vector<Ref<ComicTextBox>> boxes = GetComponentsInChildren<ComicTextBox>(Inactive::Include);
    std::erase(boxes, Ref<ComicTextBox>(this));
    while (boxes.size() < aids.size()) {
        boxes.push_back(AddReadingAidBox());
    }
    for (std::size_t i = 0; i < boxes.size(); ++i) {
        boxes[i]->GetNode()->SetActive(i < aids.size());
        if (i < aids.size()) {
            boxes[i]->Initialize(aids[i]);
        }
    }
}

/// A copy of this box that lies on top of it, for a page whose author placed too few.
Ref<ComicTextBox> ComicTextBox::AddReadingAidBox() {
    const Ref<ComicTextBox> box = Clone(Ref<ComicTextBox>(this), GetNode()->Parent());
    box->GetNode()->DestroyChildren();
    box->GetNode()->SetParent(GetNode(), Keep::WorldPose);
    return box;
}

std::string ComicTextBox::ConvertVertical(std::string_view text) const {
    std::string converted(RotateTag);
    bool isInTag = false;
    for (std::size_t position = 0; position < text.size();) {
        std::string character;
        AppendCodePoint(character, NextCodePoint(text, position));
        isInTag = isInTag || character == "<";
        converted += isInTag ? character : Upright(character);
        isInTag = isInTag && character != ">";
    }
    return converted;
}

std::string ComicTextBox::Upright(const std::string& character) const {
    const std::string turned =
        Contains(_nonrotatableCharacters, character) ? Format(NonRotateTagFormat, character) : character;
    const auto shift = std::ranges::find(_shiftCharacters, character, &ShiftCharacter::Character);
    const bool isShifted = shift != _shiftCharacters.end() && shift->Offset != 0;
    return isShifted ? Format(VOffsetTagFormat, turned, shift->Offset) : turned;
}

std::string ComicTextBox::ConvertSide(std::string_view text) {
    return Replace(text, RotateTag, "");
}

} // namespace Quor
