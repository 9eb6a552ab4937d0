/*
 * Keeps a pool of icon views, at most one to a buff, and closes each timed icon's mask by the buff
 * clock. SetIcon restarts the buff's view or takes a free one, and a view frees itself once its
 * mask is full. BuffId ties a view to its buff, and 0 marks it as free.
 */
#include "battle/buffs/buff_icon_manager.h"

#include "app/assets/icon_loader.h"
#include "app/game_manager.h"
#include "battle/buffs/buff_cond.h"
#include "engine/reactive/streams.h"
#include "engine/ui/graphics/image.h"
#include "framework/extensions/number_extensions.h"
#include "protocol/local_app_const.h"
#include "rules/queries/skills.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(BuffIconView);
REGISTER_COMPONENT(BuffIconManager);

void BuffIconView::Initialize(int buffId) {
    const Shared<const BuffData> buff = MasterUtility::GetBuff(buffId);
    if (!buff) {
        return;
    }
    BuffId = buffId;
    _timeLimitMask->SetFillAmount(0);
    GameManager::IconLoader().LoadSkillIcon(_buffIcon, buff->Icon);

    // A reused view may still be counting from an earlier start, which would go on moving the
    // mask.
    _maskUpdate.Dispose();
    const float startTime = BuffCond::Now();
    const float limitTime = ThousandthRateToFloat(buff->Time);
    // Without a time limit the mask stays open until RemoveIcon, and UpdateMask never divides by
    // zero.
    if (limitTime > 0) {
        _maskUpdate = Streams::EveryFrame().Subscribe(this, [=, this] { UpdateMask(startTime, limitTime); });
    }
}

void BuffIconView::UpdateMask(float startTime, float limitTime) {
    // Tests the fill set on an earlier frame, so the full mask is kept for a frame before the view
    // is freed. With a limit of 4, the fill is 0.25 after 1.
    if (_timeLimitMask->FillAmount() >= 1) {
        ForceStopBuffIcon();
    } else {
        _timeLimitMask->SetFillAmount((BuffCond::Now() - startTime) / limitTime);
    }
}

void BuffIconView::ForceStopBuffIcon() {
    // IsAvailableIcon wants both a cleared id and an inactive node; a view merely hidden by
    // ChangeActiveIcon keeps its id and is not handed out.
    BuffId = 0;
    _maskUpdate.Dispose();
    GetNode()->SetActive(false);
}

void BuffIconManager::SetIcon(int buffId) {
    const Shared<const BuffData> buff = MasterUtility::GetBuff(buffId);
    if (!buff || buff->ViewTimer != LocalAppConst::On) {
        return;
    }
    const Ref<BuffIconView> held = FindIcon(buffId);
    const Ref<BuffIconView> icon = held ? held : TakeFreeIcon();
    icon->Initialize(buffId);
    icon->GetNode()->SetActive(true);
}

void BuffIconManager::RemoveIcon(int buffId) {
    if (const Ref<BuffIconView> icon = FindIcon(buffId)) {
        icon->ForceStopBuffIcon();
    }
}

void BuffIconManager::ChangeActiveIcon(int buffId, bool isActive) {
    if (const Ref<BuffIconView> icon = FindIcon(buffId)) {
        icon->GetNode()->SetActive(isActive);
    }
}

Ref<BuffIconView> BuffIconManager::FindIcon(int buffId) const {
    const auto found = std::ranges::find(_buffIconList, buffId, &BuffIconView::BuffId);
    // Free views carry id 0, so a search for 0 would otherwise return one of them.
    return found != _buffIconList.end() && buffId != 0 ? *found : nullptr;
}

Ref<BuffIconView> BuffIconManager::TakeFreeIcon() {
    const auto found = std::ranges::find_if(_buffIconList, &BuffIconView::IsAvailableIcon);
    if (found != _buffIconList.end()) {
        return *found;
    }
    return _buffIconList.emplace_back(Clone(_orizinBuffIconView, _parentTransform));
}

} // namespace Quor
