#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/schema/chapters.h"

namespace Quor {

class Button;
class Image;
class Text;

struct OpenChapterDialogParameter : DialogParameterBase {
    MasterData::Chapter Chapter;
};

/// Announces a chapter that has just opened: its parts rise into place one by one.
class OpenChapterDialogView final : public QuorDialogViewBase<OpenChapterDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/home/open_chapter_dialog";

    Stream<> OnClickCloseButton() const { return OnClickClose(); }
    /// Presents another chapter in the open dialog.
    void SetChapterData(MasterData::Chapter chapter);
    /// Fades the content out, ready for the next chapter.
    Task<> EndProduction();

private:
    void SetParameters(Shared<Parameter> param) override;
    void InitObject();
    Task<> PlayProduction();

    /// The heading, the title, the banner and the stage count, in the order they rise.
    std::vector<Ref<CanvasGroup>> _groups;
    Ref<Text> _chapterText;
    Ref<Image> _chapterImage;
    Ref<Text> _chapterStageNumText;
    Ref<Node> _eventHint;
    Ref<Node> _hardHint;
    Ref<Text> _tapText;
    Ref<Button> _closeButton;
    Ref<CanvasGroup> _elementArea;
    float _time = 0.3F;
    float _moveY = 50;
    FIELDS(_groups, _chapterText, _chapterImage, _chapterStageNumText, _eventHint, _hardHint, _tapText, _closeButton,
           _elementArea, _time, _moveY)
};

} // namespace Quor
