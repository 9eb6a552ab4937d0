/*
 * Covers its area by drawing only the part of the picture that shows, so nothing needs clipping.
 */
#include "engine/ui/graphics/backdrop.h"

#include "engine/render/draw_list.h"

#include <algorithm>

namespace Quor {

REGISTER_COMPONENT(Backdrop);

void Backdrop::Paint(DrawList& list, Rect area) {
    const Shared<Sprite>& picture = GetSprite();
    if (!picture || area.IsEmpty()) {
        return;
    }
    // A 100 by 50 picture on a 100 by 100 node is doubled to 200 by 100; with a central focus the
    // middle half of its width shows.
    const Vector2 size = picture->size * std::max(area.width / picture->size.x, area.height / picture->size.y);
    const Vector2 shown{area.width / size.x, area.height / size.y};
    const Vector2 corner = Scale(Vector2::One - shown, Focus);
    list.AddSpritePart(area, *picture, {corner.x, corner.y, shown.x, shown.y}, GetColor());
}

} // namespace Quor
