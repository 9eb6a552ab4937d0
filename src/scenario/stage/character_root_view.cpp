/*
 * Passes requests for the stage on to the character slots. A slot is reached by position, by layer
 * number, or by the key it currently holds. Showing goes by position; posing, moving and hiding go
 * by key, and so have an effect only while some slot's KeyName equals it. Initialize has to come
 * first, because it reads the fade times that later calls hand to the slots.
 */
#include "scenario/stage/character_root_view.h"

#include "masterdata/queries/rates.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(CharacterRootView);

namespace {

// Layers fade with these fixed times, not with the rates that Initialize reads.
constexpr CharacterFadeTimes LayerFades{1, 1};

// ClearCharaKey leaves slots with an empty key, so an empty name must match none of them.
bool Shows(const Ref<CharacterView>& slot, const std::string& keyName) {
    return !keyName.empty() && slot->KeyName == keyName;
}

} // namespace

void CharacterRootView::Initialize() {
    _fadeTimes = {.Character = MasterUtility::GetConstRate("adv_fade_time"),
                  .Emote = MasterUtility::GetConstRate("manpu_fade_time")};
    for (const Ref<CharacterView>& slot : _characterViews) {
        slot->Initialize();
    }
}

// From here on no request by key finds a slot, until a slot has a key again. The slots' visibility
// is not touched here.
void CharacterRootView::ClearCharaKey() {
    for (const Ref<CharacterView>& slot : _characterViews) {
        slot->KeyName.clear();
    }
}

void CharacterRootView::HideObject() {
    for (const Ref<CharacterView>& slot : _characterViews) {
        slot->HideObject();
    }
}

// The order of the slots is fixed: centre, left, right, extra. The half positions share slot 0
// with the centre, as does a number that names no position. `at` throws if the slot asked for is
// not assigned.
Ref<CharacterView> CharacterRootView::SlotAt(CharacterPosition pos) const {
    switch (pos) {
    case CharacterPosition::left:
        return _characterViews.at(1);
    case CharacterPosition::right:
        return _characterViews.at(2);
    case CharacterPosition::Extra1:
        return _characterViews.at(3);
    default:
        return _characterViews.at(0);
    }
}

// Gives the first slot with the key, or null, which each caller has to check.
Ref<CharacterView> CharacterRootView::SlotOf(const std::string& keyName) const {
    const auto found = std::ranges::find_if(_characterViews, [&](const auto& slot) { return Shows(slot, keyName); });
    return found == _characterViews.end() ? nullptr : *found;
}

Task<> CharacterRootView::ShowCharacter(CharacterLook look, CharacterPosition pos) {
    const Ref<CharacterView> slot = SlotAt(pos);
    // Slot 0 serves several positions, so choosing the slot does not yet place the character.
    slot->SetPosition(pos);
    slot->SetLit(true);
    slot->GetNode()->SetActive(true);
    co_await slot->SetCharacterAsync(look, _fadeTimes);
}

Task<> CharacterRootView::HideCharacter(const std::string& keyName) {
    const Ref<CharacterView> slot = SlotOf(keyName);
    return slot ? slot->FadeOut(_fadeTimes) : Task<>();
}

// Picks the slot as ShowCharacter does, but sets no position: LineMovePosition gets the direction
// and the time instead.
Task<> CharacterRootView::LineMoveCharacter(const CharacterLook& look, CommandConst::MoveType moveType, float seconds,
                                            CharacterPosition pos) {
    const Ref<CharacterView> slot = SlotAt(pos);
    slot->SetLit(true);
    slot->GetNode()->SetActive(true);
    return slot->LineMovePosition(moveType, seconds, look);
}

Task<> CharacterRootView::MoveCharacter(const std::string& keyName, CharacterPosition pos) {
    const Ref<CharacterView> slot = SlotOf(keyName);
    return slot ? slot->MovePosition(pos) : Task<>();
}

Task<> CharacterRootView::JumpCharacter(const std::string& keyName, int times) {
    const Ref<CharacterView> slot = SlotOf(keyName);
    return slot ? slot->Jump(times) : Task<>();
}

Task<> CharacterRootView::BowCharacter(const std::string& keyName, int times) {
    const Ref<CharacterView> slot = SlotOf(keyName);
    return slot ? slot->Bow(times) : Task<>();
}

// Shakes each slot, with or without a character, and finishes when the last one has.
Task<> CharacterRootView::EffectShake(float time, float intensity) {
    std::vector<Task<>> shakes;
    for (const Ref<CharacterView>& slot : _characterViews) {
        shakes.push_back(slot->EffectShake(time, intensity));
    }
    return WhenAll(shakes);
}

void CharacterRootView::SetCharacterPose(const std::string& chara, const std::string& pose) {
    if (const Ref<CharacterView> slot = SlotOf(chara)) {
        slot->CurrentPack()->SetPose(pose);
    }
}

Task<> CharacterRootView::SetCharaEquip(const std::string& chara, bool isWeapon) {
    const Ref<CharacterView> slot = SlotOf(chara);
    return slot ? slot->CurrentPack()->SetCharaEquip(isWeapon) : Task<>();
}

void CharacterRootView::FaceAction(const std::string& chara, const std::string& face, const std::string& mouth) {
    if (const Ref<CharacterView> slot = SlotOf(chara)) {
        slot->CurrentPack()->ChangeFacial(face, mouth);
    }
}

Task<> CharacterRootView::SetEmote(const std::string& charaName, const std::string& iconName, bool isShow) {
    const Ref<CharacterView> slot = SlotOf(charaName);
    if (!slot) {
        return {};
    }
    // Unset, which a missing tag reads as, hides the emote even when `isShow` is true.
    return isShow && iconName != CommandConst::Unset ? slot->ShowEmote(iconName, _fadeTimes.Emote)
                                                     : slot->HideEmote(_fadeTimes.Emote);
}

void CharacterRootView::ActiveCharacter(const std::string& keyName) {
    for (const Ref<CharacterView>& slot : _characterViews) {
        // Moving each slot to the end in turn restores their order among themselves, whoever spoke
        // before. With the left character speaking, 0, 1, 2, 3 then becomes 0, 2, 3, 1.
        slot->GetNode()->SetAsLastSibling();
        slot->SetLit(Shows(slot, keyName));
    }
    // Has to follow the loop, which would otherwise put later slots in front of the speaker. If no
    // slot has the key, all stay grey in their plain order.
    if (const Ref<CharacterView> speaker = SlotOf(keyName)) {
        speaker->GetNode()->SetAsLastSibling();
    }
}

// Changes only slots with this key; the others keep their light and the order stays, unlike in
// ActiveCharacter.
void CharacterRootView::LightCharacter(const std::string& keyName, bool light) {
    for (const Ref<CharacterView>& slot : _characterViews) {
        if (Shows(slot, keyName)) {
            slot->SetLit(light);
        }
    }
}

// Layers count from 1, so layer 1 is slot 0, the centre. Layer 0 throws, as does a number beyond
// the last slot. The slot's key plays no part.
Task<> CharacterRootView::ShowLayer(int layer) {
    return Layer(layer)->FadeIn(LayerFades.Character);
}

Task<> CharacterRootView::HideLayer(int layer) {
    return Layer(layer)->FadeOut(LayerFades);
}

} // namespace Quor
