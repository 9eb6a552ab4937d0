#pragma once

#include "engine/engine.h"

namespace Quor {

class TimelinePlayer;

/// The opening of one chest: its timeline, its models and its effects. Its template is "ui/gacha/chest_opening".
class TreasureBoxTimelineObject final : public Component {
public:
    /// Hides it, and picks its chest.
    void Initialize(bool isFirstGacha);
    void SetParentActive(bool active) { GetNode()->SetActive(active); }

    /// Shows it and plays from the start. The card is what rises from the chest.
    void Play(Ref<Node> card);
    void Pause(bool isPause);
    /// Jumps to the moment at which the lid flies open, unless that has passed.
    void SkipEffect();
    bool GetIsSkipTime() const;
    void SetTimelineAudioClip();

    Stream<> OnSignal(std::string name) const;

    /// The prizes that it presents. The gacha categories, apart by ";", decide among several of one rarity.
    int Rarity = 0;
    std::string Categorys;

private:
    Ref<TimelinePlayer> _director;
    Ref<Node> _modelAnim;
    OptionalRef<Node> _firstGachaModelAnim;
    Ref<Node> _iconFrameAnim;
    float _skipTime = 0;
    FIELDS(Rarity, Categorys, _director, _modelAnim, _firstGachaModelAnim, _iconFrameAnim, _skipTime)
};

} // namespace Quor
