/*
 * Checks that a face can show the mouth of another expression and that later calls on the same
 * controller undo the loan, using a small template supplied inline.
 */
#include "engine/assets/templates.h"
#include "tests/support/engine_test.h"
#include "widgets/characters/model_face_controller.h"

namespace Quor {
namespace {

using ModelPartsTest = EngineTest;

TEST_F(ModelPartsTest, ABorrowedMouthIsGivenBack) {
    Provide("faces.xml", R"(<ModelFaceController>
        <Node name="normalFace"><Node name="calm"/><Node name="mouthShut"/><Node name="mouthCorner"/></Node>
        <Node name="sadFace"><Node name="tears"/><Node name="mouthOpen"/></Node>
    </ModelFaceController>)");
    const auto faces = Templates::Spawn<ModelFaceController>("faces");
    // Collects the visible parts in tree order, each followed by a space, so a part left on by an
    // earlier call changes the string.
    const auto shown = [&](const std::string& face, const std::string& mouth) {
        faces->SetModelFacial(face, mouth);
        std::string names;
        for (const Node* expression : faces->GetNode()->Children()) {
            for (const Node* part : expression->Children()) {
                names += part->IsActiveInHierarchy() ? part->Name + " " : "";
            }
        }
        return names;
    };
    EXPECT_EQ(shown("normal", "sad"), "calm mouthOpen ");
    EXPECT_EQ(shown("sad", "sad"), "tears mouthOpen ");
    // An unknown face falls back to the normal one, and both of its mouth parts, hidden in the
    // first call, return.
    EXPECT_EQ(shown("unknown", ""), "calm mouthShut mouthCorner ");
}

} // namespace
} // namespace Quor
