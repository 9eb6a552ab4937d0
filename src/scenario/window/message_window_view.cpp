/*
 * Controls the message frame with its speaker, sprite, shake and auto button, and the symbol that
 * bobs beside it. Initialize on the window empties and hides it and kills a running shake, so it
 * also works as a reset.
 */
#include "scenario/window/message_window_view.h"

#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "masterdata/queries/resources.h"
#include "protocol/schema/adv_characters.h"
#include "rules/text/text_manager.h"
#include "scenario/stage/story_shake.h"

namespace Quor {

REGISTER_COMPONENT(MessageWindowView);
REGISTER_COMPONENT(ProgressSymbolView);

void MessageWindowView::Initialize() {
    SetAutoShown(false);
    SetNameText({});
    Hide();
    KillShakeWindow();
}

void MessageWindowView::SetNameText(const std::string& keyName) {
    const MasterData::AdvCharacter speaker = MasterUtility::GetAdvCharacterByKeyName(keyName);
    // A known character's name goes through TextManager; otherwise the key itself is the text.
    _nameText->SetText(speaker.IsValid() ? TextManager::Get(speaker.Name()) : keyName);
    _namePlate->SetActive(!keyName.empty());
}

void MessageWindowView::SetWindowType(int type) {
    // A type is an index into the sprites, and one out of range throws.
    _windowImage->SetSprite(_windowSprites.at(type));
}

Task<> MessageWindowView::SetShakeWindow(float during, int size) {
    // Kept as well as returned, so that IsShaking and KillShakeWindow can reach the shake the
    // caller waits for.
    _shakeTweener = StoryShake::Start(this, _windowImage->GetNode(), during, static_cast<float>(size));
    return _shakeTweener;
}

void MessageWindowView::SetAutoShown(bool isShown) {
    _autoOnButton->GetNode()->SetActive(isShown);
}

Stream<> MessageWindowView::AutoOnClickAsObservable() const {
    return _autoOnButton->OnClick();
}

void ProgressSymbolView::Initialize() {
    constexpr float DoMovePos = -10;
    constexpr float MoveTime = 0.4F;
    Hide();
    // Built once, since a second endless tween would move the same node as well.
    if (!_animation) {
        // Relative and yoyo: a symbol resting at y 20 swings between 20 and 10, taking MoveTime
        // each way.
        _animation = Tweens::MoveY(this, _symbolImage, DoMovePos, MoveTime, Space::Local)
                         .SetRelative()
                         .SetEase(Ease::InCubic)
                         .SetLoops(Tween::Endless, LoopType::Yoyo);
    }
}

} // namespace Quor
