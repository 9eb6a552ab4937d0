#pragma once

#include "base/shared_list.h"
#include "protocol/models/inventory.h"

namespace Quor {

/// What a row gives in its numbered reward columns, of which it has three or four. Empty ones are left out.
template <class Row>
SharedList<Shared<Server::Models::ItemObject>> RewardColumns(const Row& row) {
    auto rewards = SharedList<Shared<Server::Models::ItemObject>>::Empty();
    const auto add = [&](int id, int count, int attribute) {
        if (id > 0) {
            rewards.push_back(
                Share(Server::Models::ItemObject{.ItemId = id, .ItemCount = count, .ItemAttribute = attribute}));
        }
    };
    add(row.RewardItemId1(), row.RewardItemQuantity1(), row.RewardItemAttribute1());
    add(row.RewardItemId2(), row.RewardItemQuantity2(), row.RewardItemAttribute2());
    add(row.RewardItemId3(), row.RewardItemQuantity3(), row.RewardItemAttribute3());
    if constexpr (requires { row.RewardItemId4(); }) {
        add(row.RewardItemId4(), row.RewardItemQuantity4(), row.RewardItemAttribute4());
    }
    return rewards;
}

} // namespace Quor
