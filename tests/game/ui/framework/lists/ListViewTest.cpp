/*
 * These tests drive a virtual list, a story that scrolls to a player's new rank, and the smaller
 * parts that share a scroll view. Records go in through setData, rows come and go as frames run,
 * and the checks read positions, sizes and events back. The list places rows during frames, so
 * most tests call frames() between a change and its check. Distances are measured from the top of
 * the window, and expected values follow from row sizes and scroll offsets.
 */
#include "engine/types/TypeDescription.h"
#include "game/ui/framework/lists/Expanders.h"
#include "game/ui/framework/lists/ListView.h"
#include "game/ui/framework/lists/PassThrough.h"
#include "game/ui/framework/lists/ScrollParts.h"
#include "game/ui/framework/lists/ScrollToUserInList.h"
#include "tests/game/ui/toolkit/ToolkitFixture.h"

namespace {

struct Rank : ListViewItemData, IScrollToUserItem {
    void setAllowDisplay(bool allow) override { isShown = allow; }
    bool getAllowDisplay() const override { return isShown; }
    int number = 0;
    // Zero or less means the row reports no size, and the record keeps the one it has.
    float ownSize = -1;  // that its row tells it
    bool isShown = true;
};

// Stands in for a real row. It passes a record's own size back to the record, and counts its slow
// updates per row, so the count adds up over all records the row has carried.
class RankRow : public ListViewItem<Rank> {
public:
    static void describe(TypeDescription<RankRow>& type) { type.name("RankRow").base<ListViewRow>(); }
    int slowUpdates = 0;

protected:
    void UpdateImmediateData() override {
        if (data->ownSize > 0) data->setSize(data->ownSize);
    }
    void UpdateDirtyData() override { ++slowUpdates; }
};

// Rows of 100 units in a window of 400, with 50 beyond each end.
class ListViewTest : public ToolkitFixture {
protected:
    // The component goes on the template, before any setData, so that the rows copied from it
    // carry it too. Both members below are already initialised when this body runs.
    ListViewTest() { view.object().findChild("Row")->addComponent<RankRow>(); }
    static std::vector<std::shared_ptr<Rank>> ranks(int count) {
        std::vector<std::shared_ptr<Rank>> all;
        for (int i = 0; i < count; ++i) all.emplace_back(std::make_shared<Rank>())->number = i;
        return all;
    }
    // Inserting into a set fails on a duplicate, so this also checks that no record is shown by
    // two rows at once.
    std::set<int> shown() const {
        std::set<int> numbers;
        for (const RankRow* const row : list.object().getComponentsInChildren<RankRow>())
            EXPECT_TRUE(numbers.insert(row->data->number).second);
        return numbers;
    }
    // The window's top edge lies at 1160 on the screen, half of 400 above the middle at 960. The
    // result grows downwards. The record must have a row at that moment, since item() is
    // dereferenced.
    float topOf(const Rank& rank) const { return 1160 - rect(rank.item()->object()).worldCorners()[1].y; }

    // Must stay declared before list, whose initialiser reads it.
    ScrollView& view = show<ScrollView>(R"(  ScrollView  content=Content
  CanvasGroup
  object Content  anchor=topStrip
    ListViewController  templates=[Row]  renderBuffer=50  margin=7
  object Row  pivot=(0.5, 1)  size=(100, 100))");
    ListViewController& list = *view.content->getComponent<ListViewController>();
};

TEST_F(ListViewTest, OnlyRecordsNearTheWindowHaveRowsAndThoseAreUsedAgain) {
    const auto records = ranks(10000);
    list.setData(records);
    frames();
    // 10000 rows of 100 units plus the margin of 7.
    EXPECT_EQ(view.content->rect().height, 1000007);
    EXPECT_EQ(shown(), (std::set{0, 1, 2, 3, 4}));
    view.setScrolled({0, 500050});
    frames();
    // The window covers 500050 to 500450, and with the buffer 500000 to 500500. Rows 4999 and 5005
    // merely touch these ends and still count, which makes seven.
    EXPECT_EQ(shown(), (std::set{4999, 5000, 5001, 5002, 5003, 5004, 5005}));
    // Row 5001 begins at 500100, 50 below the scrolled top.
    EXPECT_NEAR(topOf(*records[5001]), 50, 0.2);

    // A record far above the window grows by 30 while the scroll offset stays, so everything below
    // it moves down from 50 to 80.
    records[0]->setSize(130);
    frames();
    EXPECT_NEAR(topOf(*records[5001]), 80, 0.2);
    // Each step of 777 is longer than the 500 units that have rows, so no row can stay where it
    // was and all must be taken over by other records.
    for (int i = 0; i < 50; ++i) {
        view.setScrolled({0, 777.f * static_cast<float>(i)});
        frames();
    }
    EXPECT_EQ(list.object().childCount(), 7);
    // Fifty frames of scrolling have not raised it; a short rest then raises it exactly once.
    EXPECT_EQ(list.onListViewPopulated.raisedCount(), 0);
    headless.run(0.2f);
    EXPECT_EQ(list.onListViewPopulated.raisedCount(), 1);
}

TEST_F(ListViewTest, NewDataLeavesNoRowOfTheOldBehind) {
    const auto records = ranks(5);
    for (const bool refresh : {true, false}) {
        list.setData(records);
        frames(2);
        // Record 4 comes first and record 1 second, so record 1 starts at 100 and the content is 2
        // x 100 + 7 high.
        list.setData(std::vector{records[4], records[1]}, false, false, refresh);
        frames();
        EXPECT_EQ(shown(), (std::set{1, 4}));
        EXPECT_EQ(topOf(*records[1]), 100);
        EXPECT_EQ(view.content->rect().height, 207);
    }
    EXPECT_EQ(static_cast<RankRow*>(records[1]->item())->slowUpdates, 1) << "the first one has never completed";
}

TEST_F(ListViewTest, ARefreshLeavesEachPlaceItsRow) {
    const auto records = ranks(4), fresh = ranks(4);
    // With true as the second argument the rows exist when setData returns, so item() can be read
    // without running a frame.
    list.setData(records, true);
    const ListViewRow* const second = records[1]->item();
    list.setData(fresh, true);
    EXPECT_EQ(fresh[1]->item(), second) << "new records of the same players";
    // Record 1 moves from the second place to the third. Here the row follows the record, whereas
    // above it stayed with the place.
    list.setData(std::vector{fresh[3], fresh[0], fresh[1]}, true);
    EXPECT_EQ(fresh[1]->item(), second) << "the same record at another place";
}

TEST_F(ListViewTest, RowsThatMeasureThemselvesAreWaitedForASecondAtMost) {
    list.calculateDynamicContentSize = true;
    const auto records = ranks(3);
    // Record 1 never reports a size, so the list can't finish early and has to run into its time
    // limit, which falls between the 55th and the 65th frame.
    records[0]->ownSize = records[2]->ownSize = 30;
    list.setData(records);
    frames(55);
    EXPECT_EQ(records[2]->position, 0);
    frames(10);
    // 30 reported by record 0 plus the 100 that record 1 keeps.
    EXPECT_EQ(records[2]->position, 130);
    EXPECT_EQ(list.object().childCount(), 3);
}

TEST_F(ListViewTest, TheStoryOfANewRankEndsWithThePlayerInHisSlot) {
    const auto records = ranks(100);
    auto& story = view.object().addComponent<ScrollToUserInList>();
    const Ref<Object> copy = &add("Copy", {100, 100});
    const Promise<> positioned;
    story.setPreviousRankItem(records[80], copy.get());
    // The story learns both records before the list gets its data, and the promise passed here
    // settles when the whole run is over.
    story.init(view, records[20], positioned);
    list.setData(records);
    headless.run(1);
    EXPECT_NEAR(screenPosition(rect(*copy)).y, 960, 101);
    // The window now shows 7700 to 8100, which has the old place, record 80 at 8000, in it.
    // Touches stay blocked while the story runs.
    EXPECT_NEAR(view.scrolled().y, 7900 - 200, 0.1);
    EXPECT_FALSE(view.getComponent<CanvasGroup>()->blocksRaycasts);

    ASSERT_TRUE(headless.runUntil([&] { return story.onPlaceUserInList.raisedCount() == 1; }));
    // At this event the copy lies exactly over the new place, and the real row is still hidden so
    // that the player isn't seen twice.
    EXPECT_NEAR(copy->transform().position().y, records[20]->item()->transform().position().y, 0.1);
    EXPECT_FALSE(records[20]->isShown);
    ASSERT_TRUE(headless.runUntil(positioned, 30));
    frames(2);
    EXPECT_EQ(topOf(*records[20]), 200);
    // The Ref turns false once its object is destroyed, so this checks that the copy is gone, the
    // row visible and touch restored.
    EXPECT_TRUE(records[20]->isShown && !copy && view.getComponent<CanvasGroup>()->blocksRaycasts);
}

class ScrollPartsTest : public ToolkitFixture {
protected:
    // Moves in 20 equal steps from the middle of the screen, so a longer way is also a faster
    // drag.
    void drag(Vec2 way) {
        std::vector<Vec2> points;
        for (int i = 0; i <= 20; ++i) points.push_back(Vec2{540, 960} + way * (static_cast<float>(i) / 20));
        swipe(points);
    }
};

// Each case drags over a vertical list inside a horizontal pager. ScrollKeeper gives the drag to
// the view of its main direction and an exact diagonal to neither. The tolerance of 11 around 90
// allows for a drag of 100 that scrolls somewhat less than its full way.
TEST_F(ScrollPartsTest, NestedViewsShareDragsByDirection) {
    const struct {
        const char* router;
        Vec2 way;
        bool movesList, movesPager;
    } cases[] = {{"ScrollKeeper  passToComponents=[/:UIScrollRect, Page:UIScrollRect]", {-20, 100}, true, false},
                 {"ScrollKeeper  passToComponents=[/:UIScrollRect, Page:UIScrollRect]", {-100, 20}, false, true},
                 {"ScrollKeeper  passToComponents=[/:UIScrollRect, Page:UIScrollRect]", {-100, 100}, false, false},
                 {"PassDrag", {0, 100}, true, false},
                 {"PassDrag", {-100, 0}, false, true}};
    for (const auto& row : cases) {
        Object& pager = show(std::string(R"(  UIScrollRect  content=Page  horizontal=true  vertical=false  inertia=false
  object Page  anchor=leftStrip  size=(800, 0)
    UIScrollRect  content=./Rows  inertia=false
    object Rows  anchor=topStrip  size=(0, 900)
      Graphic
      )") + row.router);
        drag(row.way);
        EXPECT_NEAR(pager.getComponent<ScrollView>()->scrolled().x, row.movesPager ? 90 : 0, 11) << row.router;
        EXPECT_NEAR(find<ScrollView>("Page").scrolled().y, row.movesList ? 90 : 0, 11) << row.router;
        // The next pass looks up "Page" by name and must not find this one.
        destroy(&pager);
    }
}

TEST_F(ScrollPartsTest, OnlyAQuickStraightDragIsASwipe) {
    using enum GestureProcessor::Gesture;
    auto& gestures = show<GestureProcessor>("  Graphic\n  GestureProcessor");
    std::vector<GestureProcessor::Gesture> seen;
    gestures.onGesture.add(gestures, [&](auto gesture) { seen.push_back(gesture); });
    // The first is too short and slow at 5 units a step, the last is diagonal; only the two in
    // between count.
    for (const Vec2 way : {Vec2{100, 0}, {500, 0}, {0, -900}, {-500, -500}}) drag(way);
    EXPECT_THAT(seen, testing::ElementsAre(SWIPE_RIGHT, SWIPE_DOWN));
}

TEST_F(ScrollPartsTest, TheLastRowOpensIntoView) {
    auto& view = show<ScrollView>(R"(  ScrollView  content=Rows
  KeepInView  alignToEnd=true
  object Rows  anchor=topStrip
    VerticalLayoutGroup
    ContentSizeFitter  verticalFit=PreferredSize
    object Others
      LayoutElement  preferredHeight=350
    object Last
      LayoutElement  preferredHeight=50
      ExpandableItem  contentMask=./Mask  content=./Mask/More  layoutElement=.
      object Mask  anchor=top  at=(0, -50)  size=(0, 0)
        object More  size=(0, 200))");
    frames();
    find<ExpandableItem>("Last").toggle();
    headless.run(2);
    // 350 + 50 fill the window of 400 exactly, so the 200 units that open are all there is to
    // scroll.
    EXPECT_EQ(view.range().y, 200);
    EXPECT_NEAR(view.scrolled().y, 200, 0.01);
}

TEST_F(ScrollPartsTest, AFrameChangesSidesWhereItHasNoRoom) {
    auto& aligner = show<FrameAlignmentController>(
        "  FrameAlignmentController  frame=Frame  padding={top: 10, bottom: 20}\n  object Frame\n  object Target  "
        "size=(40, 40)");
    RectTransform& target = rect(find("Target"));
    aligner.alignToRect(&target);
    // The target is 40 high and the frame reaches 50 from its middle. Below the target that gives
    // 0 - 20 - 10 - 50 = -80 with the top padding; above it, -100 + 20 + 20 + 50 = -10 with the
    // bottom padding.
    for (const auto& [targetY, frameY] : {std::pair(0.f, -80.f), {-100.f, -10.f}}) {
        target.setAnchoredPosition({0, targetY});
        frames();
        EXPECT_EQ(screenPosition(*aligner.frame).y - 960, frameY);
    }
}

}  // namespace
