#pragma once

#include "engine/assets/templates.h"
#include "tests/support/engine_test.h"

namespace Quor {

/// An engine test that writes its templates in place.
class MarkupTest : public EngineTest {
protected:
    /// Gives the root after its first frame.
    Ref<Node> Spawn(std::string markup) {
        Provide("sample.xml", std::move(markup));
        const Ref<Node> root = Templates::Spawn("sample");
        Loop::RunFrames();
        return root;
    }
};

} // namespace Quor
