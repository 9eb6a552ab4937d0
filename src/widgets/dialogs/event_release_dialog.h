#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "rules/release_chapter_content.h"

namespace Quor {

class Button;
class Image;
class Text;

struct EventReleaseDialogParameter : DialogParameterBase {
    /// At least one.
    std::vector<Shared<ReleaseChapterContent>> ChapterList;
    /// Told the id of the story chapter that the player wants to go to.
    std::function<void(int)> OnClickAction;
    std::string TitleText;
};

/// One chapter of several: its picture, name and length, and its place among them.
class StageChapterView final : public Component {
public:
    void Show(const MasterData::Chapter& chapter, int index, int count);

    Ref<Button> SwitchingArrowLeft;
    Ref<Button> SwitchingArrowRight;

private:
    Ref<Text> _chapterText;
    Ref<Text> _chapterStageNumText;
    Ref<Image> _chapterImage;
    Ref<Node> _switchingArrowArea;
    Ref<Node> _releaseCountArea;
    Ref<Text> _releaseCountText;
    Ref<Text> _releaseMaxCountText;
    FIELDS(SwitchingArrowLeft, SwitchingArrowRight, _chapterText, _chapterStageNumText, _chapterImage,
           _switchingArrowArea, _releaseCountArea, _releaseCountText, _releaseMaxCountText)
};

/// Shows, one at a time, the chapters to win before something opens, and leads to them.
class EventReleaseDialogView final : public QuorDialogViewBase<EventReleaseDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/dialogs/event_release_dialog";

    /// The player has closed it, or gone to a chapter.
    Stream<> OnFinished() const;

private:
    void Initialize() override;
    void SetParameters(Shared<Parameter> param) override;
    void ShowChapter(int index);
    void OnClickGoToButton() const;

    Ref<Text> _titleText;
    Ref<StageChapterView> _stageChapter;
    Ref<Button> _goToButton;
    FIELDS(_titleText, _stageChapter, _goToButton)

    int _currentIndex = 0;
};

} // namespace Quor
