// The cue balls: their lists, the turning ball, buying them, and the choice before a match.
#include "engine/canvas/Rects.h"
#include "engine/graphics/Camera.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/inventory/api/InventoryCommands.h"
#include "game/features/inventory/api/InventoryLoadData.h"
#include "game/features/inventory/api/TemplatePaths.h"
#include "game/features/inventory/screens/CueBallEquipModalController.h"
#include "game/features/inventory/screens/EquipmentSelectModalController.h"
#include "game/features/store/api/TemplatePaths.h"
#include "game/ui/framework/lists/SortAndFilter.h"
#include "tests/game/features/inventory/InventoryTest.h"

namespace {

using Ids = std::vector<std::string>;

// Keeps the order of the numbers, which the sorting tests rely on: balls({4, 8}) is "cueball_4",
// "cueball_8".
Ids balls(std::initializer_list<int> numbers) {
    Ids ids;
    for (const int number : numbers) ids.push_back("cueball_" + std::to_string(number));
    return ids;
}

class CueBalls : public InventoryTest {
protected:
    // He has balls 1, 2, 4 and 8, and none left of 9. He played 4 last and 8 before it, and has starred 2.
    CueBalls() {
        boot("veteran", [](User& user) {
            auto& owned = user.inventory->cueBalls;
            // Erased balls have no entry at all, while ball 9 keeps one with a quantity of 0. The
            // lists treat the two differently, so both kinds are needed.
            for (const std::string& id : balls({3, 5, 6, 7, 10, 11})) owned.erase(id);
            owned.at("cueball_9")->quantity = 0;
            // A lower index means used more recently: 0 is the last ball played.
            owned.at("cueball_4")->lastUsedIndex = 0;
            owned.at("cueball_8")->lastUsedIndex = 1;
            user.clientSettings->favoriteCueBalls = {"cueball_2"};
        });
    }
    // Asks stored() at each call and not the screen, so it tells which ball has really been taken
    // over.
    std::string equipped() { return stored().selectedBag().selectedCueBallId; }
    std::string shownBall() { return wordsOn("Panel/Top/Facts/Head/Texts/Name"); }
    void openSheet() {
        // The first callback runs when he enters and notes which ball is equipped at that moment;
        // the second counts the times he leaves without entering.
        openModal(TemplatePaths::EquipmentSelectModal,
                  EquipmentSelectLoadData{[this] { ballsAtEntry.push_back(equipped()); }, [this] { ++cancels; }});
    }
    Ids slotNames() {
        // Slots are numbered from 1 in the template. The names are copied, so an earlier result
        // can be compared with a later one.
        Ids names;
        for (int slot = 1; slot <= 6; ++slot) names.push_back(wordsOn("Slot" + std::to_string(slot) + "/Name"));
        return names;
    }
    Ids ballsAtEntry;
    int cancels = 0;
};

TEST_F(CueBalls, AreSortedFilteredAndSearched) {
    auto& choices = *openModal(TemplatePaths::CueBallEquipModal).getComponentInChildren<SortAndFilterWidget>();
    // Ball 9 is empty and is listed only when it is the ball in play: PREMIUM gives 8 alone, or 9
    // and 8. Turning RECENT round puts 8 and 4 at the end, but the balls he hasn't played keep the
    // order of their numbers. Search words ignore case and must all fit: "Standard" has both "an"
    // and "d", while Tidewater, ball 8, has only the "d" and drops out.
    const struct {
        const char* sort;
        bool isAscending;
        Ids filters, words;
        const char* ballInPlay;
        Ids expected;
    } cases[] = {
        {"RECENT", true, {}, {}, "", balls({4, 8, 1, 2, 3, 5, 6, 7})},
        {"RECENT", false, {}, {}, "", balls({1, 2, 3, 5, 6, 7, 8, 4})},
        {"TARGET", false, {"STANDARD"}, {}, "", balls({7, 2, 6, 4, 5, 1, 3})},
        {"NAME", true, {"COMBO", "CAROM"}, {}, "", balls({7, 5})},
        {"RELEASE", false, {"PREMIUM"}, {}, "", balls({8})},
        {"RELEASE", false, {"PREMIUM"}, {}, "cueball_9", balls({9, 8})},
        {"RELEASE", true, {"FAVORITE"}, {}, "", balls({2})},
        {"RELEASE", true, {}, {"AN", "d"}, "", balls({1, 5})},
    };
    // Bound by reference, because the failure message works out the number of the case from the
    // row's address in the array.
    for (const auto& row : cases) {
        // Clears what the row before has chosen; filters and words are added and would pile up
        // otherwise.
        choices.reset();
        choices.setSelectedSort(SimpleSort(row.sort, true));
        // Comes after the sort, which brings a direction of its own.
        choices.setAscending(row.isAscending);
        for (const std::string& filter : row.filters) choices.addOrRemoveSelectedFilter(filter, true);
        for (const std::string& word : row.words) choices.addSearchKeyword(word);
        Ids listed;
        for (const auto& ball : CueBallEquipModalController::getSortedCueBallList(choices, row.ballInPlay))
            listed.push_back(ball->cueBallId);
        EXPECT_EQ(listed, row.expected) << row.sort << ", case " << &row - cases;
    }
    choices.addSearchKeyword("nothing");
    // The rows above asked for the list directly. This brings the words to the screen, where an
    // empty list shows its message and the ball on display stays.
    choices.updateSearchKeywords();
    EXPECT_TRUE(waitToSee("No cue ball fits"));
    EXPECT_EQ(shownBall(), "Standard");
    picture("cue-balls-none-found");
}

TEST_F(CueBalls, GridAndCarouselShowOneSelectionAndOneBallInUse) {
    goTo("Inventory", TemplatePaths::InventoryScreen);
    press("Rebound");
    tap("Gauges/Bank");
    headless.run(1);
    EXPECT_TRUE(sees("22″"));
    EXPECT_TRUE(sees("after a cushion"));
    picture("inventory-cue-balls");
    tap("Buttons/Equip");
    EXPECT_TRUE(waitToSee("In use"));
    EXPECT_EQ(equipped(), "cueball_4");
    // Exactly one mark in the grid: the ball that was in use before must have lost its own.
    EXPECT_EQ(std::ranges::count_if(part("Lists/Grid")->getComponentsInChildren<RectTransform>(),
                                    [](const RectTransform* part) { return part->object().name == "InUse"; }),
              1);

    tap("Bar/View");
    headless.run(0.5f);
    // The carousel takes over the selection of the grid instead of starting at its first ball.
    EXPECT_EQ(shownBall(), "Rebound");
    press("Tidewater");
    headless.run(1);
    EXPECT_EQ(shownBall(), "Tidewater");
    EXPECT_FALSE(sees("Buy more")) << "it isn't sold";
    tap("Head/Favourite");
    pictureAfter(1, "inventory-carousel");
    // Tidewater is ball 8. It is added to the star that ball 2 has from the start.
    EXPECT_EQ(server.user(player.id).clientSettings->favoriteCueBalls, balls({2, 8}));
}

TEST_F(CueBalls, TheBallFollowsAFingerSpinsOnAndComesBack) {
    openModal(TemplatePaths::CueBallInfoModal, CueBallInfoLoadData{"cueball_7"});
    // A reference to the living transform, so each later read gives the pose of that moment; letGo
    // and held are copies to compare with.
    const Transform& ball = part("Stage/Turn")->transform();
    const Vec3 centre = ui().uiCamera->worldToScreen(part("Top/Ball")->transform().position());
    const Vec2 middle{centre.x, centre.y};
    // The side that faces the viewer, in the ball's own space. Turned by the current rotation it
    // tells where that side is now: x is 0 at first and grows as the finger moves right.
    const Vec3 front = inverse(ball.localRotation()) * -Vec3::forward();
    swipe({middle, middle + Vec2{15, 0}, middle + Vec2{30, 0}});
    EXPECT_GT((ball.localRotation() * front).x, 0.2f) << "what was in front has gone to the right";
    const Quat letGo = ball.localRotation();
    headless.frames(3);
    // Three frames without a finger must turn the ball by more than 5 degrees, so the swipe has
    // left it spinning.
    EXPECT_GT(angle(letGo, ball.localRotation()), 5);

    swipe({middle});  // stops it, and is no flick
    const Quat held = ball.localRotation();
    headless.run(4);
    // After 4 seconds it still hasn't moved. The way back to the first pose starts later, which is
    // why the last wait has a long limit.
    EXPECT_EQ(angle(held, ball.localRotation()), 0);
    waitUntil("its first pose", [&] { return angle(Quat(), ball.localRotation()) < 1; }, 300);
}

TEST_F(CueBalls, APickIsEquippedOnlyWhenHeLeavesTheSheet) {
    openSheet();
    // The standard ball leads, then comes the starred 2, then 4 and 8 by their last use, and the
    // balls he doesn't have close the row. Ball 9 is left out because it is empty; named as the
    // ball in play it moves up to the second place.
    EXPECT_EQ(EquipmentSelectModalController::slotOrder(""), balls({1, 2, 4, 8, 7, 6, 5, 3}));
    EXPECT_EQ(EquipmentSelectModalController::slotOrder("cueball_9"), balls({1, 9, 2, 4, 8, 7, 6, 5, 3}));
    const Ids before = slotNames();
    press("Rebound");
    pictureAfter(1, "equipment");
    EXPECT_EQ(server.count<SelectCueBallCommand>(), 0);
    tap("Actions/Enter");
    // A second press on the way out must not enter twice: ballsAtEntry has one element. That
    // element is ball 4, so the pick was already equipped when the callback ran.
    tryPress(found("Actions/Enter"));
    headless.run(1);
    EXPECT_EQ(ballsAtEntry, balls({4}));
    EXPECT_EQ(slotNames(), before) << "the slots stay where they are";
    closeModal();
    EXPECT_EQ(cancels, 0);

    openSheet();
    // On opening, the ball in use takes the first slot. The order is made at that point only, as
    // the unchanged slots above show.
    EXPECT_EQ(slotNames().front(), "Rebound");
    press("Longshot");
    closeModal();
    EXPECT_EQ(equipped(), "cueball_2");
    // Leaving without entering keeps the pick as well, but is told as a cancel. Closing after
    // "Enter" was not.
    EXPECT_EQ(cancels, 1);
}

TEST_F(CueBalls, ABallBoughtFromTheSheetIsEquipped) {
    // Read before the purchase, so that the price can be checked as a difference: the medium pack
    // gives 10 balls for 18.
    const std::int64_t cash = server.user(player.id).globalProgress->premium;
    openSheet();
    const Ids before = slotNames();
    goTo("Swerve", TemplatePaths::CueBallPurchaseEquipModal);
    tap("Medium/Buy");
    waitForView(TemplatePaths::PurchasedItemModal);
    headless.run(3);
    closeModal();
    waitUntil("it is equipped", [this] { return equipped() == "cueball_6"; });
    EXPECT_EQ(cueBallQuantity("cueball_6"), 10);
    EXPECT_EQ(server.user(player.id).globalProgress->premium, cash - 18);
    // Leads back to the sheet below. The bought ball shows its number there, in the slot it had
    // before.
    closeModal();
    EXPECT_TRUE(sees("× 10"));
    EXPECT_EQ(slotNames(), before);
}

TEST_F(CueBalls, TheStandardBallIsNotSold) {
    const CueBallPurchaseLoadData standard{inventoryService().getCueBallProgressionItem("cueball_1")};
    for (const char* const path :
         {TemplatePaths::CueBallPurchaseModalStandard, TemplatePaths::CueBallPurchaseEquipModalStandard}) {
        openModal(path, standard);
        EXPECT_TRUE(sees("It never runs out"));
        // Only the first modal is closed. The second stays open, since its "Equip" button is
        // pressed after the loop.
        if (path == TemplatePaths::CueBallPurchaseModalStandard) closeModal();
    }
    tap("Buttons/Equip");
    waitUntil("it is equipped", [this] { return equipped() == "cueball_1"; });
}

TEST_F(CueBalls, WithoutTheCashTheStoreIsOfferedAndNothingIsBought) {
    // Leaves too little for even the small pack. The offer takes the place of the purchase modal,
    // so after closing it nothing is left open to buy from.
    server.edit(player.id, [](User& user) { user.globalProgress->premium = 2; });
    openModal(TemplatePaths::CueBallPurchaseEquipModal,
              CueBallPurchaseLoadData{inventoryService().getCueBallProgressionItem("cueball_3")});
    tap("Small/Buy");
    waitForView(TemplatePaths::OOCModal);
    settle();
    EXPECT_FALSE(findView(TemplatePaths::CueBallPurchaseEquipModal));
    closeModal();
    settle();
    EXPECT_EQ(cueBallQuantity("cueball_3"), 0);
}

TEST_F(CueBalls, TheShortModalRanksABallAndEquipsIt) {
    // Lays the modal out from plain widgets, so the test covers the controllers and not a finished
    // screen. The left side of each pair is a field of the controller and the right side the path
    // of the part it gets; the button's arrow calls selectBall on the controller at the root.
    addTemplate("BallInfo", R"(use widgets/ModalFrame as BallInfo
  BallInfoModalController  ballNameLabel=Frame/Title  quantityLabel=Frame/Body/Count  selectedLabel=Frame/Body/Selected
    selectButton=Frame/Body/Select  ballAttributes=Frame/Body/Rows
  object Frame/Body
    use widgets/Text as Count
    use widgets/Text as Selected  text=Selected
    use widgets/Column as Rows
      BallAttributesController  attributesContainer=.  windAttributeContainer=./Wind  powerAttributeContainer=./Power
      use widgets/Amount as Wind
      use widgets/Amount as Power
    use widgets/MainButton as Select  text=Select
      TavButton.onClick -> /:BallInfoModalController.selectBall
)");
    openModal("BallInfo", BallInfoLoadData{inventoryService().getCueBallProgressionItem("cueball_2")});
    EXPECT_TRUE(sees("45% TARGET LINE LENGTH"));
    EXPECT_FALSE(sees("CUE BALL LINE LENGTH")) << "no ball has a shorter one";
    press("Select");
    // The modal closes once the choice is through, so the check of the equipped ball has to come
    // after this wait.
    EXPECT_TRUE(waitUntilGone("Longshot"));
    EXPECT_EQ(equipped(), "cueball_2");
}

}  // namespace
