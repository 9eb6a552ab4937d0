#pragma once

#include "engine/reactive/subscription.h"
#include "framework/core/singleton.h"

namespace Quor {

class Image;

/// A special move's buff on the display, under a mask that closes as its time runs out.
class BuffIconView final : public Component {
public:
    void Initialize(int buffId);
    void ForceStopBuffIcon();
    bool IsAvailableIcon() const { return BuffId == 0 && !GetNode()->IsActiveSelf(); }

    /// 0 while the view is free.
    int BuffId = 0;

private:
    void UpdateMask(float startTime, float limitTime);

    Ref<Image> _timeLimitMask;
    Ref<Image> _buffIcon;
    FIELDS(_timeLimitMask, _buffIcon)

    Subscription _maskUpdate;
};

/// The display's row of buff icons: `<Include template="ui/battle/buffs/buff_icons"/>`.
class BuffIconManager final : public SingletonComponent<BuffIconManager> {
public:
    /// Shows the icon, or starts it again, if the buff is one that has a timer.
    void SetIcon(int buffId);
    void RemoveIcon(int buffId);
    void ChangeActiveIcon(int buffId, bool isActive);

private:
    Ref<BuffIconView> FindIcon(int buffId) const;
    Ref<BuffIconView> TakeFreeIcon();

    Ref<BuffIconView> _orizinBuffIconView;
    Ref<Node> _parentTransform;
    FIELDS(_orizinBuffIconView, _parentTransform)

    std::vector<Ref<BuffIconView>> _buffIconList;
};

} // namespace Quor
