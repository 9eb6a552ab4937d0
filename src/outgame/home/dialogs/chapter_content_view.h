#pragma once

#include "engine/engine.h"
#include "protocol/schema/chapters.h"

namespace Quor {

class Button;
class Image;

/// One page of the chapter selection: a banner with its marks.
class ChapterContentView final : public Component {
public:
    /// A tap on a locked banner lists the chapters that lock it, and `onClickAction` gets the one that is chosen.
    void Refresh(MasterData::Chapter chapter, std::function<void(int chapterId)> onClickAction);
    void RefreshComingSoonChapter();

private:
    void ShowBanner(const std::string& iconName, bool isLock);
    void SetClearState(const MasterData::Chapter& chapter);

    Ref<Image> _chapterImage;
    Ref<Node> _lockObject;
    Ref<Button> _releaseTermsButton;
    Ref<Node> _lockedHint;
    Ref<Node> _commingSoonObject;
    Ref<Node> _perfect;
    Ref<Node> _clear;
    Ref<Node> _new;
    FIELDS(_chapterImage, _lockObject, _releaseTermsButton, _lockedHint, _commingSoonObject, _perfect, _clear, _new)
};

} // namespace Quor
