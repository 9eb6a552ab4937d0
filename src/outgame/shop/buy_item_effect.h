#pragma once

#include "engine/engine.h"

#include <string>

namespace Quor {

class Image;
class RectTransform;

/// One icon of a burst: it pops up, and then flies to its destination.
class BuyItemEffect final : public Component {
public:
    /// With an empty name the template's picture stays.
    void LoadEffectImage(const std::string& iconImage);
    Task<> PlayEffect(Ref<RectTransform> destination, Vector3 basePosition, Vector3 randPos, float scaleMaxTime,
                      float moveMaxTime);

    bool IsPlaying = false;

private:
    Ref<Image> _effectImage;
    FIELDS(_effectImage)
};

/// The burst of icons that flies from a bought offer to the balance it adds to.
class BuyItemEffectListView final : public Component {
public:
    void PlayEffect(Ref<RectTransform> startTransform, const std::string& iconImage);
    void SetDestination(Ref<RectTransform> destination) { _destination = destination; }

private:
    Ref<BuyItemEffect> IdleEffect();

    OptionalRef<RectTransform> _destination;
    Ref<BuyItemEffect> _effectObj;
    /// The least and most seconds of the pop-up and of the flight.
    Vector2 _scaleRandomRange{0.25F, 0.5F};
    Vector2 _moveRandomRange{0.5F, 0.75F};
    int _maxGenerateNum = 15;
    FIELDS(_destination, _effectObj, _scaleRandomRange, _moveRandomRange, _maxGenerateNum)

    std::vector<Ref<BuyItemEffect>> _effectList;
};

} // namespace Quor
