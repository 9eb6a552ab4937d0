#pragma once

#include "engine/engine.h"
#include "framework/core/view_base.h"

#include <string>

namespace Quor {

class Button;
class CanvasGroup;
class Image;
class Text;

/// One source of the time bonus, with its level.
class TimeBounusIconView final : public Kestrel::ViewBase<> {
public:
    void SetTimeBonusIcon(const std::string& name);
    void SetLvText(int level);
    /// One that is not available is grey.
    void SetAvailable(bool isAvailable);
    void SetButtonEnable(bool isEnabled);
    void SetSkillGradeUnlockText(bool isAvailable, int grade);
    Stream<> OnClickSkillIconButton() const;

private:
    Ref<CanvasGroup> _frameImage;
    Ref<Image> _timeBounusIcon;
    Ref<Text> _iconNameText;
    Ref<Button> _iconButton;
    OptionalRef<Text> _unLockText;
    FIELDS(_frameImage, _timeBounusIcon, _iconNameText, _iconButton, _unLockText)
};

} // namespace Quor
