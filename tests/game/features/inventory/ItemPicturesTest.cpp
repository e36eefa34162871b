// Every item of the catalogue has a name and a picture of its own. Under `./check --pictures` they make one sheet.
#include <set>

#include "engine/canvas/Image.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/online/Current.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/models/GlobalGameData.h"
#include "game/ui/widgets/ItemLoaders.h"
#include "tests/game/features/inventory/InventoryTest.h"

namespace {

// Loads the picture of each listed cue and table, each cue ball but one and each table part, and
// lays them out in three grids on one sheet. The set keeps sprites by address, so a loader that
// hands out the same sprite for two items is caught, and the failure names the second. The count
// at the end guards against items that were never walked.
TEST_F(InventoryTest, EveryItemHasAPictureOfItsOwn) {
    boot();
    addTemplate("Sheet", R"(use widgets/ScreenFrame as Sheet  look=bare
  UIScreen
  object Safe/Content
    object Cues
      GridLayoutGroup  cellSize=(41, 420)
    object Others
      GridLayoutGroup  cellSize=(166, 150)
    object Parts
      GridLayoutGroup  cellSize=(66, 66)
)");
    openScreen("Sheet");
    std::set<const Sprite*> pictures;
    const auto add = [&](const char* row, const std::string& name, const Promise<std::shared_ptr<Sprite>>& load) {
        const std::shared_ptr<Sprite> sprite = await(load);
        EXPECT_TRUE(sprite && pictures.insert(sprite.get()).second) << name;
        EXPECT_FALSE(name.empty());
        instantiate(resources().load<Template>("widgets/Picture"), &found(std::string("Content/") + row))
            ->getComponent<Image>()
            ->setSprite(sprite);
    };
    const auto catalogue = currentGameData();
    for (const auto& cue : listedCues()) add("Cues", cue->getName(), PoolUIUtil::loadCueSprite(cue->cueId));
    for (const auto& table : listedTables()) add("Others", table->getName(), PoolUIUtil::loadTableSprite(table->id));
    for (const auto& [id, ball] : catalogue->cueBallProgressionConfig)
        if (id != "cueball_0") add("Others", ball->getName(), PoolUIUtil::loadCueBallSprite(id));
    for (const auto& part : catalogue->tableParts) {
        // A part knows only its table's id, while its picture lies under the table's asset name;
        // at() throws if the part names an unknown table.
        const std::string& asset = catalogue->tables.at(part->tableId)->asset;
        // add() asks only that a name is not empty, which one still holding "tablePart." would
        // pass.
        EXPECT_THAT(part->getName(), testing::Not(testing::HasSubstr("tablePart.")));
        add("Parts", part->getName(),
            AssetManager::instance()->loadAssetAsync<Sprite>(
                PoolUIUtil::getResourcePathForTablePart(asset, part->tablePartType, part->level)));
    }
    // The sum is taken from the configs, not from listedCues() and listedTables(), so an item
    // missing from those lists fails here. The 1 taken away is cueball_0.
    EXPECT_EQ(pictures.size(), catalogue->cueProgressionConfig.size() + catalogue->tables.size() +
                                   catalogue->cueBallProgressionConfig.size() - 1 + catalogue->tableParts.size());
    pictureAfter(1, "all-items");
}

}  // namespace
