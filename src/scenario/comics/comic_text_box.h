#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"
#include "protocol/schema/fwd.h"

namespace Quor {

class ComicTransformSettings;
class Text;

/// A character that vertical writing moves, by `Offset` em.
struct ShiftCharacter {
    std::string Character;
    float Offset = 0;
    RECORD(Character, Offset)
};

/// One piece of a comic's dialogue, written across or downwards. What its text holds in braces is a reading aid, and
/// moves into a box below this one.
class ComicTextBox final : public Component {
public:
    void Initialize(const MasterData::ComicText& comicText);
    /// As a reading aid.
    void Initialize(const std::string& text);
    /// For authors.
    void ToggleIsVerticalWriting();

    Ref<ComicTransformSettings> GetComicTransformSettings();
    std::string ConvertVertical(std::string_view text) const;
    static std::string ConvertSide(std::string_view text);

private:
    void SetComicTransForm();
    void ScaleFont(int perMille);
    void ConvertWriting();
    void ShowReadingAids(const std::vector<std::string>& aids);
    Ref<ComicTextBox> AddReadingAidBox();
    std::string Upright(const std::string& character) const;

    Ref<Text> _textComponent;
    bool _isVerticalWriting = true;
    /// Those that vertical writing leaves lying, such as dashes.
    std::string _nonrotatableCharacters;
    std::vector<ShiftCharacter> _shiftCharacters;
    FIELDS(_textComponent, _isVerticalWriting, _nonrotatableCharacters, _shiftCharacters)

    std::string _text;
    bool _isInitialized = false;
};

/// The root of a comic's page. Each child of its text root is, or holds, one text box.
class ComicContentsView final : public Kestrel::ViewBase<> {
public:
    /// Fills the boxes in order with the comic's rows. What is left over of either stays as it is.
    void Initialize(int comicId);
    /// Whether any box has a placement of its own for that language.
    bool IsExitComitTransformParameter(const std::string& language) const;

private:
    Ref<Node> _textRoot;
    FIELDS(_textRoot)
};

} // namespace Quor
