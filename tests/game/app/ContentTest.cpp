// Everything that designers wrote loads: a wrong name in it is found here, not by a player.
#include "engine/canvas/Looks.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/types/FieldValue.h"
#include "engine/types/TypeDescription.h"
#include "game/app/GameTypes.h"
#include "game/core/text/LocManager.h"
#include "game/online/models/TableItem.h"
#include "game/table/effects/BallMeshController.h"
#include "game/table/render/cue/Cue3DController.h"
#include "game/table/render/loading/CustomizationLoadingUtil.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/ui/widgets/PoolUIUtil.h"
#include "tests/support/HeadlessTest.h"
#include "tests/support/TestServer.h"

namespace {

// Registration happens once, before the suite's first test, so each test finds the game's
// component classes known when it loads templates.
class ContentTest : public HeadlessTest {
protected:
    static void SetUpTestSuite() { registerGameTypes(); }
};

TEST_F(ContentTest, AllTemplatesAndScenesLoadWithTheirEnglishTexts) {
    // The text component exists before the first template is loaded, so whatever asks for a text
    // while loading meets it.
    createObject("Texts")->addComponent<LocManager>();
    std::vector<std::shared_ptr<Template>> kept;  // what they share is then read once
    // The pointer that emplace_back returns is what EXPECT_TRUE tests, so both an exception and a
    // null result fail with the path, and the loop goes on to the next template.
    for (const std::string& path : resources().list<Template>())
        EXPECT_NO_THROW(EXPECT_TRUE(kept.emplace_back(resources().load<Template>(path)))) << path;
    const std::vector<std::string> scenes = Scenes::list();
    EXPECT_THAT(scenes, testing::Not(testing::IsEmpty()));
    for (const std::string& name : scenes) EXPECT_NO_THROW(EXPECT_TRUE(Scenes::read(name))) << name;
    // A load may succeed and still complain. Each logged line that is not at info level fails the
    // test with its own text.
    for (const Headless::Line& line : headless.log()) EXPECT_EQ(line.level, LogLevel::info) << line.text;
}

// Shows and hides each look twice: once to bring the template to a settled state, and once between
// recording the fields and comparing them.
TEST_F(ContentTest, EveryLookGivesBackWhatItChanged) {
    // Owner and field are references into objects that kept holds alive, while the value is a copy
    // and so stays as it was when the looks change the field.
    struct Held {
        Owner& owner;
        const Field& field;
        std::shared_ptr<void> value;
    };
    std::vector<Held> before;
    const auto hold = [&](Owner& owner) {
        // The cast to void* gives the start of the most derived object, which is the address that
        // fields taken from typeOf(owner) belong to.
        for (const Field& field : typeOf(owner).fields())
            if (field.inTemplates && field.makeValue && field.canBeSet())
                before.push_back({owner, field, copyOfField(field, dynamic_cast<void*>(&owner))});
    };
    bool anyLook = false;
    std::vector<std::shared_ptr<Template>> kept;
    for (const std::string& path : resources().list<Template>()) {
        Object& root = kept.emplace_back(resources().load<Template>(path))->root();
        const auto showAll = [&] {
            for (Looks* const looks : root.getComponentsInChildren<Looks>(true))
                for (const std::string& name : looks->names()) {
                    // A look that already shows is left alone, since add and remove would end with
                    // it hidden, a state other than the one at the start.
                    if (looks->shows(name)) continue;
                    looks->add(name);
                    looks->remove(name);
                    anyLook = true;
                }
        };
        showAll();  // what the template itself has set over a look goes
        for (Component* const part : root.getComponentsInChildren<Component>(true)) {
            hold(*part);
            // An object has one transform but several components, so going through the transform
            // records the object itself just once.
            if (part == &part->transform()) hold(part->object());
        }
        showAll();
        // The exchange leaves the list empty for the next template, while the loop runs over the
        // old contents.
        for (const auto& [owner, field, value] : std::exchange(before, {}))
            field.look(dynamic_cast<void*>(&owner), [&](const void* now) {
                EXPECT_TRUE(field.type->same(now, value.get()))
                    << path << ": " << typeOf(owner).title() << ' ' << field.name;
            });
    }
    // Without a single look tried, the comparisons above would pass and prove nothing.
    EXPECT_TRUE(anyLook);
}

TEST_F(ContentTest, AllEquipmentOfTheCatalogueHasItsModels) {
    const TestServer server;
    const GlobalGameData& catalogue = server.catalogue().global();
    std::vector<std::string> wanted;
    // An id in both configurations adds its paths twice, which does no harm because only presence
    // is checked.
    for (const auto* const cues : {&catalogue.cueProgressionConfig, &catalogue.luckyShotCueProgressionConfig})
        for (const auto& [id, levels] : *cues) {
            wanted.push_back(Cue3DHandle::getResourcePathForCue(id));
            wanted.push_back(PoolUIUtil::getResourcePathForCue(id));
        }
    for (const auto* const balls : {&catalogue.cueBallProgressionConfig, &catalogue.luckyShotCueBallProgressionConfig})
        for (const auto& [id, ball] : *balls)
            for (const char* const model : {"ball_mesh", "ui_ball_mesh"})
                wanted.push_back(BallMeshController::pathOf(id, model));
    for (const auto& [id, table] : catalogue.tables) {
        // The scene goes by the bare asset name, while models are wanted for three folders: the
        // name alone, with 8Foot and with 9Foot.
        EXPECT_THAT(Scenes::list(), testing::Contains(table->asset));
        for (const char* const size : {"", "8Foot", "9Foot"}) {
            const std::string folder = table->asset + size;
            wanted.push_back(TableLoader::getEntireTableAssetPath(folder));
            wanted.push_back(CustomizationLoadingUtil::lightRigResourcePath(folder));
            for (const auto& part : catalogue.tableParts)
                if (part->tableId == id)
                    wanted.push_back(TableLoader::getCustomizationFolder(folder) + "/" +
                                     TableLoader::getComponentFileName(part->tablePartType, part->level));
        }
    }
    const std::vector<std::string> present = resources().list<Template>();
    EXPECT_FALSE(wanted.empty());
    // Paths are compared with the list of templates and not loaded, so one run reports all that
    // are absent.
    for (const std::string& path : wanted) EXPECT_TRUE(std::ranges::count(present, path)) << path;
}

}  // namespace
