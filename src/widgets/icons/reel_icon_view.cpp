/*
 * Turns a reel with just two pictures: they slide by one picture's height, then take the next pair
 * of entries and slide from the start again. PlayReel is a coroutine that drives ShowEntry and
 * Scroll by unscaled time and reports entries through its callbacks.
 */
#include "widgets/icons/reel_icon_view.h"

#include "engine/engine.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/layout/rect_transform.h"
#include "masterdata/queries/rates.h"
#include "sound/sound_manager.h"

namespace Quor {

REGISTER_COMPONENT(ReelIconView);

Task<> ReelIconView::PlayReel(std::vector<ReelInfo> reelInfoList, int stopSpriteIndex, float addReelAnimationTime,
                              SkillCallback onChangeReel, SkillCallback onStopReel) {
    const int count = static_cast<int>(reelInfoList.size());
    // With one entry the stop is reported at once, without spin or sound; an empty list reports
    // nothing.
    if (count < 2) {
        if (stopSpriteIndex < count) {
            onStopReel(reelInfoList.at(stopSpriteIndex).Id);
        }
        co_return;
    }

    const double iconTime = MasterUtility::GetConstRate("icon_time");
    const double earliestStop = Time::UnscaledNow() + MasterUtility::GetConstRate("reel_time") + addReelAnimationTime;
    double stepEnd = Time::UnscaledNow();
    int index = 0;
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeBatSkillRouletteSpin);
    // Once the time is up, the reel still runs on to the chosen entry: with four entries, stop 2
    // and time up as 3 comes round, it shows 3, 0 and 1 first.
    while (index != stopSpriteIndex || Time::UnscaledNow() < earliestStop) {
        ShowEntry(reelInfoList, index);
        onChangeReel(reelInfoList[index].Id);
        // Adding to the planned end, not to the current time, keeps late frames from adding up.
        stepEnd += iconTime;
        do {
            Scroll(1 - static_cast<float>((stepEnd - Time::UnscaledNow()) / iconTime));
            co_await NextFrame();
        } while (Time::UnscaledNow() < stepEnd);
        index = (index + 1) % count;
    }

    ShowEntry(reelInfoList, index);
    Scroll(0);
    SoundManager::Instance()->SE()->Play(SoundDefine::SEType::QuorSeBatRouletteAbilityGet);
    onStopReel(reelInfoList[index].Id);
}

void ReelIconView::ShowEntry(const std::vector<ReelInfo>& reelInfoList, int index) {
    _image1->SetSprite(reelInfoList[index].Sprite);
    _image2->SetSprite(reelInfoList[(index + 1) % reelInfoList.size()].Sprite);
}

void ReelIconView::Scroll(float progress) {
    const float stepHeight = _image1->GetRect()->Size().y;
    _scrollArea->SetAnchoredPosition({0, -Clamp01(progress) * stepHeight});
}

} // namespace Quor
