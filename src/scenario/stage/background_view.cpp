/*
 * Cross-fades the story's background pictures and swaps them for a black cover. SetBg looks the
 * key up in the master table before it asks the loader, which hands the picture to CrossFade. That
 * fades out the image at `_index`, flips the index and fades in the other one.
 */
#include "scenario/stage/background_view.h"

#include "app/assets/background_sprite_loader.h"
#include "app/game_manager.h"
#include "base/log.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/ui_tweens.h"
#include "masterdata/queries/tables.h"
#include "protocol/schema/resource_images.h"
#include "scenario/stage/story_shake.h"

namespace Quor {

REGISTER_COMPONENT(BackgroundView);

namespace {

constexpr float ShowAndHideTime = 1;

} // namespace

void BackgroundView::SetBg(const std::string& keyName, float crossFadeTime) {
    const auto images = MasterUtility::GetTable<MasterData::ResourceImages>();
    if (images.First(&MasterData::ResourceImage::Keyname, keyName).AssetName().empty()) {
        Log::Error("There is no story background " + keyName);
        return;
    }
    GameManager::BgLoader().GetBackgroundByResourceImages(
        {this, [=, this](Shared<Sprite> picture) { CrossFade(picture, crossFadeTime); }}, keyName);
}

void BackgroundView::CrossFade(Shared<Sprite> picture, float time) {
    AlphaFade(_bgImages.at(_index), 0, time);
    // Flips between 0 and 1, so two images must be assigned. The index starts at 1, which puts the
    // first picture into image 0.
    _index = 1 - _index;
    _bgImages.at(_index)->SetSprite(picture);
    AlphaFade(_bgImages.at(_index), 1, time);
    // Lifts the black cover, which stays up until a picture has arrived.
    NormalBg();
}

void BackgroundView::SetFirstBg(int bgId) {
    if (bgId == 0) {
        AlphaBg();
    }
}

Task<> BackgroundView::AlphaFade(Ref<Image> image, float toAlpha, float duration) {
    // An older fade on this image would otherwise go on and pull the alpha towards its own target.
    Tweens::KillAll(image);
    IsFade = true;
    // A negative time, such as the -1 that `bg_show` has by default, becomes 0.
    co_await Tweens::Fade(this, Ref<Graphic>(image), toAlpha, std::max(duration, 0.0F));
    IsFade = false;
}

Task<> BackgroundView::FadeAll(float toAlpha) {
    std::vector<Task<>> fades;
    for (const Ref<Image>& image : _bgImages) {
        fades.push_back(AlphaFade(image, toAlpha, ShowAndHideTime));
    }
    return WhenAll(fades);
}

void BackgroundView::SetCovered(bool isCovered) {
    for (const Ref<Image>& image : _bgImages) {
        image->GetNode()->SetActive(!isCovered);
    }
    _blackAlphaBg->SetActive(isCovered);
}

Task<> BackgroundView::ShakeBg(float time, float intensity) {
    return StoryShake::Start(this, GetNode(), time, intensity);
}

} // namespace Quor
