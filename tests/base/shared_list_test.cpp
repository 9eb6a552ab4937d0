/*
 * Pins down how handles of one list behave: a null handle reads as empty, an alias shares the
 * items, a copy does not.
 */
#include "base/shared_list.h"

#include <gtest/gtest.h>

namespace Quor {
namespace {

TEST(SharedList, NullReadsAsEmptyAndCopiesShareTheirItems) {
    SharedList<int> list;
    EXPECT_FALSE(list);
    EXPECT_EQ(list.begin(), list.end());
    EXPECT_THROW(list.front(), std::out_of_range);

    list.push_back(1);
    const SharedList<int> alias = list;
    const SharedList<int> copy = list.Copy();
    // Appending a list to itself adds one item here, not an endless run.
    list.Append(list);
    EXPECT_EQ(alias.Count(), 2);
    EXPECT_EQ(copy.Count(), 1);
}

TEST(SharedList, ALoopOutlivesItsHandleAndThrowsWhenTheListShrinks) {
    SharedList<int> list{1, 2, 3};
    int sum = 0;
    for (const int item : list) {
        list = nullptr;
        // The loop must hold the items itself, since their only handle is already gone.
        sum += item;
    }
    EXPECT_EQ(sum, 6);

    list = {1, 2};
    const auto second = list.begin() + 1;
    list.clear();
    EXPECT_THROW(*second, std::out_of_range);
}

} // namespace
} // namespace Quor
