/*
 * Checks how markup templates become nodes with bound component fields, how live objects are
 * cloned, and how faulty or oversized markup is refused. The fixture provides a theme, a small kit
 * and a card built on it; tests spawn or load from these, or provide further markup under their
 * own paths. Loading reports every fault tested here as a ContentError whose text names the cause.
 */
#include "engine/assets/shared_content.h"
#include "engine/assets/templates.h"
#include "engine/reactive/stream.h"
#include "tests/support/engine_test.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace Quor {
namespace {

enum class Mood { Calm, VeryAngry };

struct Reward {
    int Count = 0;
    OptionalRef<Node> Icon;
    // In the card the reward element gives only a count; Icon is bound to the node that is called
    // "icon".
    RECORD(Count, Icon)
};

class Caption : public Component {
public:
    std::string Words;
    FIELDS(Words)
};
REGISTER_COMPONENT(Caption);

// Derives from Caption so that it can take the place of the Caption at the root of Frame, with
// Words still bindable. Title must find a node or loading fails, while RowTemplate may stay empty.
class PlayingCard : public Caption {
public:
    Ref<Caption> Title;
    OptionalRef<Caption> RowTemplate;
    std::vector<Ref<Node>> Stars;
    std::vector<Reward> Rewards;
    Mood Feeling = Mood::Calm;
    // Unlisted and Clicked are left out on purpose, so that the clone test can show that only
    // listed fields are copied.
    FIELDS(Title, RowTemplate, Stars, Rewards, Feeling)

    int Unlisted = 0;
    Subject<> Clicked;
};
REGISTER_COMPONENT(PlayingCard);

class TemplateTest : public EngineTest {
protected:
    TemplateTest() {
        Provide("ui/theme.xml", R"(<theme><values hello="Hi"/><style name="loud" words="@hello!"/></theme>)");
        Provide("cards/row.xml", R"(<Caption style="loud"/>)");
        // Frame must be given a heading, while stars falls back to 0. With stars="2" the star node
        // is made twice, at x 0 and 1, and "none" is left out because it appears only when stars
        // is 0.
        Provide("cards/kit/Frame.xml", R"(<Caption><param name="heading"/><param name="stars" default="0"/>
            <Caption name="title" words="$heading"/><Node name="body"><slot/></Node>
            <Node name="star" repeat="$stars" position="$i 0 0"/><Node name="none" unless="$stars"/></Caption>)");
        Provide("cards/card.xml",
                R"(<Frame component="PlayingCard" heading="Gold" stars="2" words="own" feeling="very-angry"
            rowTemplate="/cards/row"><reward count="3"/><Node name="icon"/><with node="title" active="false"/></Frame>)");
    }
};

TEST_F(TemplateTest, BindsFieldsThroughKitsStylesAndOtherTemplates) {
    const Ref<PlayingCard> card = Templates::Spawn<PlayingCard>("cards/card");
    // The component attribute replaces the kit's own Caption instead of adding a second component.
    EXPECT_EQ(card->GetNode()->Components().size(), 1u);
    EXPECT_EQ(card->Words, "own");
    EXPECT_EQ(card->Feeling, Mood::VeryAngry);
    EXPECT_EQ(card->Title->Words, "Gold");
    EXPECT_FALSE(card->Title->GetNode()->IsActiveSelf());
    EXPECT_EQ(card->Stars.at(1)->Position().x, 1);
    EXPECT_FALSE(card->GetNode()->FindChild("none"));
    // The icon was written directly under Frame, and the slot placed it inside body.
    EXPECT_EQ(card->Rewards.at(0).Icon, card->GetNode()->FindChild("body/icon"));
    // The row's words come from its style, where @hello is replaced by "Hi" and the exclamation
    // mark is kept.
    EXPECT_EQ(Clone(card->RowTemplate)->Words, "Hi!");
}

TEST_F(TemplateTest, ABundlesKitServesOnlyItsOwnTemplates) {
    Content::AddDownloaded("cards/kit/Caption.xml", SharedBytes("<Node tag='foreign'/>"));
    Content::AddDownloaded("cards/late.xml", SharedBytes("<Caption/>"));
    // The downloaded kit redefines Caption, but this template was not downloaded and keeps the
    // built-in component. Only the downloaded "late" gets the tagged node.
    EXPECT_EQ(Templates::Load("cards/row")->Tag(), "");
    EXPECT_EQ(Templates::Load("cards/late")->Tag(), "foreign");
    Content::Withdraw("cards/kit/Caption.xml");
    Content::Withdraw("cards/late.xml");
}

TEST_F(TemplateTest, LiveCloneRemapsInnerReferencesAndStartsFresh) {
    const Ref<PlayingCard> card = Templates::Spawn<PlayingCard>("cards/card");
    const Ref<Node> outsider = Node::Create();
    // A node outside the card: the copy must go on pointing to this same node, whereas Title and
    // Icon must point into the copy.
    card->Stars.push_back(outsider);
    card->Title->Words = "Changed";
    card->Unlisted = 5;
    card->Clicked.Subscribe(card, [] {});

    const Ref<PlayingCard> copy = Clone(card);
    EXPECT_EQ(copy->Title->GetNode()->Parent(), copy->GetNode());
    EXPECT_EQ(copy->Title->Words, "Changed");
    EXPECT_TRUE(copy->Rewards.at(0).Icon->IsInside(*copy->GetNode()));
    EXPECT_EQ(copy->Stars.back(), outsider);
    EXPECT_EQ(copy->Unlisted, 0);
    EXPECT_FALSE(copy->Clicked.HasSubscribers());
}

TEST_F(TemplateTest, BrokenTemplatesNameFileLineAndCause) {
    const std::pair<const char*, const char*> cases[] = {
        {"<Nothing/>", "unknown component \"Nothing\""},
        {"<Caption colour='red'/>", "unknown attribute \"colour\""},
        {"<Caption><extra/></Caption>", "unknown element \"extra\""},
        {"<PlayingCard/>", "Title of PlayingCard: is not bound"},
        {"<Node position='1 2 3 4'/>", "position: cannot read"},
        {"<Node name='@missing'/>", "unknown value @missing"},
        {"<Node style='missing'/>", "unknown style"},
        {"<Frame/>", "cards/kit/Frame.xml needs the parameter \"heading\""},
        {"<Frame heading='A' component='PlayingCard' title='tilte'/>", "Title of Caption: \"tilte\" names no node"},
        {"<Frame heading='A' component='Nothing'/>", "unknown component"},
        {"<Include template='cards/broken'/>", "cannot include"},
        {"<Node name=>", "Error parsing"},
    };
    for (const auto& [line, cause] : cases) {
        Provide("cards/broken.xml", std::string("<Node>\n") + line + "\n</Node>");
        EXPECT_THAT([] { Templates::Load("cards/broken"); }, testing::ThrowsMessage<ContentError>(testing::HasSubstr(
                                                                 std::string("cards/broken.xml:2: ") + cause)));
        // Each round provides the same path with other content, so what was loaded before has to
        // be dropped.
        Templates::Reset();
    }
    // A path that climbs out of the content folder is refused.
    EXPECT_THROW(Content::Read("../bin/test-engine"), ContentError);
}

// Repeats text with {0} as the round and {1} as the next one, so a line can refer to the one
// before it: round 0 defines v1 from v0, round 1 defines v2 from v1.
std::string Times(int count, std::string_view text) {
    std::string repeated;
    for (int i = 0; i < count; ++i) {
        repeated += fmt::format(fmt::runtime(text), i, i + 1);
    }
    return repeated;
}

TEST_F(TemplateTest, NoneFillsTheStackOrTheMemory) {
    constexpr int Many = 10'000;
    // Each use of Deep adds 61 levels, so 60 nested uses make 3,660, though no single file is
    // nested that deeply.
    Provide("cards/kit/Deep.xml", "<Node>" + Times(60, "<Node>") + "<slot/>" + Times(60, "</Node>") + "</Node>");
    // Every link names the next as its rowTemplate, so loading the first would pull in thousands
    // of others, one within another.
    for (int i = 0; i < Many; ++i) {
        Provide(fmt::format("cards/chain{}.xml", i),
                fmt::format("<Frame heading='A' component='PlayingCard' rowTemplate='/cards/chain{}'/>", i + 1));
    }
    // Small markup can ask for a great deal: 3,000 times 3,000 is 9 million nodes, and doubling a
    // word of four letters 40 times gives over 4 trillion letters. The limits have to stop this
    // while expanding, not after.
    const std::pair<std::string, const char*> cases[] = {
        {Times(Many, "<Node>") + Times(Many, "</Node>"), "shallower nesting"},
        {Times(60, "<Deep>") + Times(60, "</Deep>"), "shallower nesting"},
        {"<Frame heading='A' component='PlayingCard' title='" + Times(Many, "a/") + "a'/>", "shallower nesting"},
        {"<Frame heading='A' component='PlayingCard' rowTemplate='/cards/chain0'/>", "shallower nesting"},
        {"<Node repeat='2000000000'/>", "too much"},
        {"<Node repeat='3000'><Node repeat='3000'/></Node>", "too much"},
        {"<param name='v0' default='word'/>" + Times(40, "<param name='v{1}' default='$v{0}$v{0}'/>"), "too much"},
    };
    for (const auto& [markup, cause] : cases) {
        Provide("cards/hostile.xml", "<Node>" + markup + "</Node>");
        EXPECT_THAT([] { Templates::Load("cards/hostile"); },
                    testing::ThrowsMessage<ContentError>(testing::HasSubstr(cause)));
        Templates::Reset();
    }
}

} // namespace
} // namespace Quor
