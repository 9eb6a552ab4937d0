#include "scenario/window/mode_views.h"
#include "tests/support/markup_test.h"

namespace Quor {
namespace {

using StoryMenu = MarkupTest;

TEST_F(StoryMenu, FoldsOutAndInByItsButton) {
    const Ref<Node> root =
        Spawn(R"(<Canvas component="MenuView"><Button name="button"/><Column name="menuRoot"/></Canvas>)");
    root->GetComponent<MenuView>()->Initialize();
    for (const bool isOut : {false, true, false}) {
        EXPECT_EQ(root->FindChild("menuRoot")->IsActiveSelf(), isOut);
        root->GetComponentInChildren<Button>()->Click();
        Loop::RunSeconds(1);
    }
    const Ref<MenuView> menu = root->GetComponent<MenuView>();
    const auto isAvailable = [&] { return root->FindChild("button")->IsActiveSelf(); };
    menu->DisableMenu();
    EXPECT_FALSE(isAvailable());
    menu->EnableMenu();
    EXPECT_TRUE(isAvailable());
}

} // namespace
} // namespace Quor
