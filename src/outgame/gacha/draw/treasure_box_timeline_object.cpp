/*
 * Drives the timeline of one chest opening. Initialize hides the object and binds the right chest
 * model, and Play then attaches the card and starts the timeline, so Initialize has to come first.
 * Skipping only moves the timeline forward.
 */
#include "outgame/gacha/draw/treasure_box_timeline_object.h"

#include "engine/animation/timeline_player.h"
#include "framework/extensions/timeline_extensions.h"

namespace Quor {

REGISTER_COMPONENT(TreasureBoxTimelineObject);

void TreasureBoxTimelineObject::Initialize(bool isFirstGacha) {
    SetParentActive(false);
    // The first-time chest is optional; without one, a first gacha falls back to the usual model.
    const bool usesFirstChest = isFirstGacha && _firstGachaModelAnim;
    _modelAnim->SetActive(!usesFirstChest);
    if (_firstGachaModelAnim) {
        _firstGachaModelAnim->SetActive(usesFirstChest);
    }
    _director->Bind("model", usesFirstChest ? Ref<Node>(_firstGachaModelAnim) : _modelAnim);
}

void TreasureBoxTimelineObject::Play(Ref<Node> card) {
    card->SetParent(_iconFrameAnim, Keep::LocalPose);
    SetParentActive(true);
    _director->Play();
}

void TreasureBoxTimelineObject::Pause(bool isPause) {
    if (isPause) {
        _director->Pause();
    } else {
        _director->Resume();
    }
}

void TreasureBoxTimelineObject::SkipEffect() {
    // Past the skip time a jump would rewind the timeline, so it is left alone.
    if (!GetIsSkipTime()) {
        _director->SetTime(_skipTime);
    }
}

bool TreasureBoxTimelineObject::GetIsSkipTime() const {
    return _director->Time() >= _skipTime;
}

void TreasureBoxTimelineObject::SetTimelineAudioClip() {
    TimelineExtension::SetTimelineAudioClip(_director);
}

Stream<> TreasureBoxTimelineObject::OnSignal(std::string name) const {
    return _director->OnSignal(std::move(name)).AsUnit();
}

} // namespace Quor
