/*
 * Shows one source of the time bonus as an icon with a level and passes on the clicks of its
 * button; it keeps no state of its own beyond the controls.
 */
#include "outgame/bonuses/time/time_bounus_icon_view.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "rules/text/text_manager.h"

namespace Quor {

REGISTER_COMPONENT(TimeBounusIconView);

void TimeBounusIconView::SetTimeBonusIcon(const std::string& name) {
    GameManager::IconLoader().LoadTimeBounusIcon(_timeBounusIcon, name);
}

void TimeBounusIconView::SetLvText(int level) {
    _iconNameText->SetText(Format("Lv.{0}", level));
}

void TimeBounusIconView::SetAvailable(bool isAvailable) {
    // Greys the frame only. Whether the button takes clicks is set apart, in SetButtonEnable, so a
    // grey icon can still open its tip.
    _frameImage->Grey = !isAvailable;
}

void TimeBounusIconView::SetButtonEnable(bool isEnabled) {
    _iconButton->Interactable = isEnabled;
}

void TimeBounusIconView::SetSkillGradeUnlockText(bool isAvailable, int grade) {
    // The text is optional, so an icon without one skips this.
    if (_unLockText) {
        _unLockText->SetText(isAvailable ? "" : TextManager::Format("gradeup_skill_unlock_text", grade));
    }
}

Stream<> TimeBounusIconView::OnClickSkillIconButton() const {
    return _iconButton->OnClick();
}

} // namespace Quor
