#pragma once

#include "engine/engine.h"
#include "protocol/schema/event_managements.h"

namespace Quor {

class Button;
class Image;
class Text;

namespace LocalAppConst {
enum class TriggerHelpScene;
}

/// An event's picture with its name on it. Its template is "ui/events/event_banner".
class EventBannerView final : public Component {
public:
    /// The empty row changes nothing.
    void Show(const MasterData::EventManagement& event);

private:
    Ref<Image> _eventBannerImage;
    Ref<Text> _eventBannerTitleText;
    FIELDS(_eventBannerImage, _eventBannerTitleText)
};

/// The banners of the running events, one at a time, each with its drop bonus and its tips.
class EventBannerStrip final : public Component {
public:
    /// Looks up which events are running, and shows the last.
    Task<> ChackEvent();

private:
    void OnCreate() override;
    void ChangeBanner(bool isLeft);
    void ShowEvent();
    void SetChapterBuff(int eventManagementId);
    void OnEventBannerButton() const;

    Ref<EventBannerView> _banner;
    Ref<Button> _eventBannerButton;
    Ref<Node> _chapterBuffArea;
    Ref<Text> _chapterBuffText;
    Ref<Node> _switchingArrowArea;
    Ref<Button> _selectLeftButton;
    Ref<Button> _selectRightButton;
    FIELDS(_banner, _eventBannerButton, _chapterBuffArea, _chapterBuffText, _switchingArrowArea, _selectLeftButton,
           _selectRightButton)

    std::vector<MasterData::EventManagement> _eventBannerList;
    int _viewIndex = 0;
};

/// Opens the event's tips for that screen, if it has any.
void ShowEventTips(LocalAppConst::TriggerHelpScene scene, int eventManagementId);

} // namespace Quor
