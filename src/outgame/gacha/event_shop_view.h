#pragma once

#include "engine/ui/controls/button.h"
#include "framework/core/view_base.h"
#include "protocol/models/fwd.h"

#include <functional>

namespace Quor {

/// The shop tab's panel of one event, with its gachas. The tab clones it, and calls all of these at every rebuild.
// TODO(outgame/gacha): the panel, and the template "ui/gacha/event_shop_panel".
class EventShopView final : public Kestrel::ViewBase<> {
public:
    /// `checkEvent` gives true when the event has ended.
    void Initialize(Shared<Models::Shop> shop, std::function<Task<bool>()> checkEvent) {}
    void SetBanner(int id) {}
    void SetTitle(std::string text) {}
    void SetRewardRemainingText(const Models::Shop& shop) {}
    void SetChapterBuff() {}

    /// The tab binds it.
    Ref<Quor::Button> Button() const { return _button; }

private:
    Ref<Quor::Button> _button;
    FIELDS(_button)
};

} // namespace Quor
