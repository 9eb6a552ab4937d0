#include "engine/assets/markup.h"
#include "engine/assets/templates.h"
#include "tests/support/engine_test.h"

#include <algorithm>

namespace Quor {
namespace {

/// Records, kit parts, test scenes and templates that need a parameter are checked through whatever uses them.
bool StandsAlone(const std::string& file) {
    if (!file.ends_with(".xml") || file.starts_with("tests/") || file.find("/kit/") != std::string::npos) {
        return false;
    }
    const Markup::Element& root = Markup::Parse(file);
    return root.IsNode() && std::ranges::none_of(root.Children, [](const Markup::Element& child) {
               return child.Tag == "param" && !child.Find("default");
           });
}

using ContentTest = EngineTest;

TEST_F(ContentTest, EveryTemplateLoads) {
    int count = 0;
    for (const std::string& file : Content::List("")) {
        if (StandsAlone(file)) {
            EXPECT_NO_THROW(Templates::Load(file));
            ++count;
        }
    }
    EXPECT_GT(count, 0);
}

} // namespace
} // namespace Quor
