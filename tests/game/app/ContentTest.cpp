// Everything that designers wrote loads: a wrong name in it is found here, not by a player.
#include "engine/scene/Resources.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "game/app/GameTypes.h"
#include "tests/support/HeadlessTest.h"

namespace {

class ContentTest : public HeadlessTest {
protected:
    static void SetUpTestSuite() { registerGameTypes(); }
};

TEST_F(ContentTest, AllTemplatesAndScenesLoad) {
    for (const std::string& path : resources().list<Template>())
        EXPECT_NO_THROW(EXPECT_TRUE(resources().load<Template>(path))) << path;
    const std::vector<std::string> scenes = Scenes::list();
    EXPECT_THAT(scenes, testing::Contains("Boot"));
    for (const std::string& name : scenes) EXPECT_NO_THROW(EXPECT_TRUE(Scenes::read(name))) << name;
}

}  // namespace
