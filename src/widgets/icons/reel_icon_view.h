#pragma once

#include "framework/core/view_base.h"

namespace Quor {

class Image;
class RectTransform;
class Sprite;

/// A slot-machine reel of skill icons. It turns while game time stands still.
class ReelIconView final : public Kestrel::ViewBase<> {
public:
    struct ReelInfo {
        int Id = 0;
        Shared<Quor::Sprite> Sprite;
    };
    using SkillCallback = std::function<void(int skillId)>;

    void Show() { GetNode()->SetActive(true); }
    void Hide() { GetNode()->SetActive(false); }
    Task<> PlayReel(std::vector<ReelInfo> reelInfoList, int stopSpriteIndex, float addReelAnimationTime,
                    SkillCallback onChangeReel, SkillCallback onStopReel);

private:
    void ShowEntry(const std::vector<ReelInfo>& reelInfoList, int index);
    /// At 1 the second picture has taken the place of the first.
    void Scroll(float progress);

    Ref<RectTransform> _scrollArea;
    Ref<Image> _image1;
    Ref<Image> _image2;
    FIELDS(_scrollArea, _image1, _image2)
};

} // namespace Quor
