/*
 * Keeps the page index of a panel, which reads it back through Index() once OnTurn fires.
 */
#include "outgame/shop/sections/pack_pager.h"

#include "base/format.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/text.h"

namespace Quor {

REGISTER_COMPONENT(PackPager);

void PackPager::OnCreate() {
    _leftButton->OnClick().Subscribe(this, [this] { Turn(true); });
    _rightButton->OnClick().Subscribe(this, [this] { Turn(false); });
}

void PackPager::SetPages(int count, int index) {
    _count = count;
    _index = index < count ? index : 0;
    _pageText->SetText(Format("{0}/{1}", _index + 1, count));
    GetNode()->SetActive(count > 1);
}

void PackPager::Turn(bool isLeft) {
    // Adding _count - 1 steps back without going negative: of 3 pages, index 0 turns left to (0 +
    // 2) % 3 = 2. _count must not be 0 here.
    SetPages(_count, (_index + (isLeft ? _count - 1 : 1)) % _count);
    OnTurn.Send();
}

} // namespace Quor
