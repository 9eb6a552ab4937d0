/*
 * Spawns small markup trees and drives one view component in each, then checks the result on child
 * nodes looked up by name. The menu is initialized before its button is clicked; the message
 * window is only given types, and its frame picture is compared between them.
 */
#include "engine/ui/graphics/image.h"
#include "scenario/window/message_window_view.h"
#include "scenario/window/mode_views.h"
#include "tests/support/markup_test.h"

namespace Quor {
namespace {

using StoryMenu = MarkupTest;

TEST_F(StoryMenu, FoldsOutAndInByItsButton) {
    const Ref<Node> root =
        Spawn(R"(<Canvas component="MenuView"><Button name="button"/><Column name="menuRoot"/></Canvas>)");
    root->GetComponent<MenuView>()->Initialize();
    // Each state is checked before the click of its round: folded in at first, out after one
    // click, in after two.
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

TEST_F(StoryMenu, ItsWindowHasOtherFrames) {
    const Ref<Node> root = Spawn(R"(<Canvas component="MessageWindowView" windowSprites="icons/star, icons/lock">
        <Image name="windowImage"/><Text name="namePlate"/><Text name="nameText"/><Button name="autoOnButton"/></Canvas>)");
    const Ref<Image> frame = root->FindChild("windowImage")->GetComponent<Image>();
    // The markup lists two sprites, so types 0 and 1 must each give a picture, and not the same
    // one.
    root->GetComponent<MessageWindowView>()->SetWindowType(0);
    const Shared<Sprite> star = frame->GetSprite();
    root->GetComponent<MessageWindowView>()->SetWindowType(1);
    EXPECT_TRUE(star && frame->GetSprite() && frame->GetSprite() != star);
}

} // namespace
} // namespace Quor
