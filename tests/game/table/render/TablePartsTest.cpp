// What the parts of a table do once they stand there.
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/Shader.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/parts/TableComponent.h"
#include "game/table/render/parts/TableComponentGroup.h"
#include "tests/game/table/render/RenderTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Builds table parts from text templates and checks what they do when a group animates them or the
// camera is blocked. Flames write the name of their object into this shared list, so its order is
// the order in which the pieces were started. The lambda in the first test empties it before each
// run.
std::vector<std::string> started;

class Flame : public Component, public ITableEffectController {
public:
    static void describe(TypeDescription<Flame>& type) { type.name("Test.Flame").base<Component>(); }
    void startAnimation(int) override { started.push_back(object().name); }
    void stopAnimation() override {}
};

using TablePartsTest = RenderTest;

TEST_F(TablePartsTest, ABallWakesThePocketThatItFallsInto) {
    registerTypes<Flame>();
    const auto pocket = Template::fromText(
        "object Pocket\n  TableComponent animator=/\n  TableSubComponentAnimator effectControllers=[/:Flame]\n  Flame");
    auto& group = createObject("Corners")->addComponent<TableComponentGroup>();
    group.init(TablePartType::cornerPocket, 4, pocket.get());
    for (const int place : TableCustomizationConstants::cPOCKET_IDX_FROM_CORNER) {
        Object* const piece = instantiate(pocket, &group.object());
        // The name repeats the place, so the expected lists below read as pocket numbers.
        piece->name = std::to_string(place);
        piece->getComponent<TableComponent>()->setIndex(place);
        group.assignNextChild(piece->getComponent<TableComponent>());
    }
    const auto animated = [&](TableAnimationSelection selection) {
        started.clear();
        group.runAnimation(selection, true);
        return started;
    };
    // The number is the place of the pocket, not a position among the children: 3 starts the piece
    // named 3, which was the third to be added.
    EXPECT_THAT(animated({TableAnimationSelectionType::Pocket, 3}), ElementsAre("3"));
    EXPECT_THAT(animated({TableAnimationSelectionType::Pocket, 1}), IsEmpty());  // a side pocket
    EXPECT_THAT(animated({TableAnimationSelectionType::All}), ElementsAre("0", "2", "3", "5"));
    EXPECT_THROW(group.assignNextChild(nullptr), Exception);
}

TEST_F(TablePartsTest, AFramePartGivesWayToTheCamera) {
    const auto part = Template::fromText(
        "object Frame\n  TableComponent fader=/\n  TableSubComponentFader\n  MeshRenderer materials=[{shader: Lit}]");
    Object& frame = *instantiate(part);
    auto& renderer = *frame.getComponent<MeshRenderer>();
    const std::shared_ptr<Material> solid = renderer.sharedMaterial();
    frame.getComponent<TableComponent>()->setCameraBlocked(true);
    // A tenth of a second falls within the fade, when the shader has been exchanged but the
    // renderer still draws.
    headless.run(0.1f);
    EXPECT_EQ(renderer.sharedMaterial()->shader->name, "Lit Transparent");
    headless.run(3);
    EXPECT_FALSE(renderer.enabled());
    frame.getComponent<TableComponent>()->setCameraBlocked(false);
    // The renderer has to be on before the fade back ends, or the part would pop up at once.
    headless.frames();
    EXPECT_TRUE(renderer.enabled());
    headless.run(3);
    // Compares pointers: the part must return to the shared material itself, not to an equal copy.
    EXPECT_EQ(renderer.sharedMaterial(), solid);
}

}  // namespace
