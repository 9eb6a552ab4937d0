#pragma once

#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/text.h"
#include "protocol/models/fwd.h"

#include <algorithm>
#include <string>

// What the views of packs share.

namespace Quor {

/// Shows an item picture. An empty name hides the image.
void ShowIcon(Ref<Image> image, const std::string& iconName);

/// Marks a button that starts an advertisement, or one that skips it while the player holds the pass.
void ShowAdCaption(Ref<Node> adIcon, Ref<Text> adText, std::string caption);

/// What the notice says when a pack has been bought.
std::string BuyFinishMessage(const Models::ShopPack& pack);
std::string CrystalFinishMessage(const Models::ShopPack& pack);

/// The first hidden view of a pool, or a new clone; shown, and last under `parent`.
template <class View>
Ref<View> TakeFromPool(std::vector<Ref<View>>& pool, Ref<View> origin, Ref<Node> parent) {
    const auto spare =
        std::ranges::find_if(pool, [](const Ref<View>& view) { return !view->GetNode()->IsActiveSelf(); });
    const Ref<View> view = spare != pool.end() ? *spare : pool.emplace_back(Clone(origin, parent));
    view->GetNode()->SetParent(parent, Keep::LocalPose);
    view->GetNode()->SetAsLastSibling();
    view->GetNode()->SetActive(true);
    return view;
}

template <class View>
void HideAll(const std::vector<Ref<View>>& views) {
    for (const Ref<View>& view : views) {
        view->GetNode()->SetActive(false);
    }
}

} // namespace Quor
