#pragma once

#include "app/dialogs/quor_dialog_view.h"
#include "protocol/local_app_const.h"
#include "protocol/schema/chapters.h"

namespace Quor {

class Button;
class ChapterContentView;
class ElementEffectivenessView;
class Image;
class SnapScrollRect;
class Sprite;
class Text;

struct SelectChapterDialogParameter : DialogParameterBase {
    /// The chapter to show first. While the dialog is open it follows the page in view.
    int SelectChapterId = 0;
    LocalAppConst::ChapterMode SelectMode = LocalAppConst::ChapterMode::Normal;
};

/// Pages through the chapters of one mode. Its opener takes the one in view when the decision button is clicked.
class SelectChapterDialogView final : public QuorDialogViewBase<SelectChapterDialogParameter> {
public:
    static constexpr std::string_view PrefabPath = "ui/home/select_chapter_dialog";

    /// Goes to a chapter. For one of another mode it closes, switches the home tab's mode and opens again.
    Task<> SelectChapter(int selectChapterId);

private:
    struct ChapterContent {
        /// The last page, which only says that more is coming, carries the mode's first chapter.
        MasterData::Chapter Master;
        Ref<ChapterContentView> View;
        bool IsLock = false;
        bool IsComingSoon = false;
    };

    void Initialize() override;
    void SetParameters(Shared<Parameter> param) override;
    Task<> OnOpen() override;

    void CreatePages();
    int GetChapterIndex(int chapterId) const;
    void ChangeChapter(bool isLeft);
    void ShowPage(int index);
    void SetClearRank(const ChapterContent& page);

    Ref<Node> _hardModeBadgeRoot;
    Ref<Node> _normalModeBg;
    Ref<Node> _hardModeBg;
    Ref<Text> _selectChapterTitleText;
    Ref<Node> _stageCountRect;
    Ref<Text> _selectChapterCountText;
    Ref<Node> _selectButtonObject;
    Ref<Node> _hardModeHint;
    Ref<SnapScrollRect> _snapScrollRect;
    Ref<Node> _chapterContentArea;
    Ref<ChapterContentView> _chapterContentOrigin;
    Ref<Button> _selectLeftButton;
    Ref<Button> _selectRightButton;
    Ref<Button> _tipsButton;
    Ref<Node> _timeArea;
    Ref<Button> _rankConditionButton;
    Ref<Text> _rankBestTimeText;
    Ref<Image> _clearRankImage;
    Ref<Node> _clearRankSEffect;
    /// From S down to D.
    std::vector<Shared<Sprite>> _clearRankSpriteList;
    Ref<ElementEffectivenessView> _elementView;
    bool _isViewComingSoonChapter = true;
    FIELDS(_hardModeBadgeRoot, _normalModeBg, _hardModeBg, _selectChapterTitleText, _stageCountRect,
           _selectChapterCountText, _selectButtonObject, _hardModeHint, _snapScrollRect, _chapterContentArea,
           _chapterContentOrigin, _selectLeftButton, _selectRightButton, _tipsButton, _timeArea, _rankConditionButton,
           _rankBestTimeText, _clearRankImage, _clearRankSEffect, _clearRankSpriteList, _elementView,
           _isViewComingSoonChapter)

    std::vector<ChapterContent> _chapterContentList;
    int _viewIndex = 0;
};

} // namespace Quor
