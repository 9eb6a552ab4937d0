#pragma once

#include "base/record.h"
#include "engine/async/task.h"
#include "engine/scene/component.h"
#include "protocol/schema/trigger_helps.h"

namespace Quor {

class Image;
class Text;

/// One page of a tip: a picture from the server, with a text above it and one below.
class TipsImage final : public Component {
public:
    /// A style that a row picks by its index.
    struct FontMaterial {
        float FontSize = 0;
        bool Bold = false;
        float Outline = 0;
        RECORD(FontSize, Bold, Outline)
    };

    TipsImage();
    /// Empties both texts.
    void Initialize();

    /// `lookIndex` picks the entry of the row's lists of colours and styles.
    Task<> SetData(MasterData::TriggerHelp help, int page, int lookIndex);

private:
    /// The row's entries for one text.
    struct Look {
        std::string GradientTop;
        std::string GradientBottom;
        std::string Font;
    };

    void SetText(Text& text, const std::string& key, const Look& look) const;
    Task<> SetPageImage(std::string baseImageName, int page);

    Ref<Text> _topText;
    Ref<Text> _bottomText;
    Ref<Image> _tipsImage;
    std::vector<FontMaterial> _fontMaterials;
    FIELDS(_topText, _bottomText, _tipsImage, _fontMaterials)
};

} // namespace Quor
