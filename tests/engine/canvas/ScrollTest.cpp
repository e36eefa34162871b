/*
 * Plays touches and wheel turns to scroll views, to lists that reuse their rows and to the
 * snappers that bring pages or items to rest, then reads back where they stand. addView() or a
 * NumberList sets the scene; hold() puts a finger down and drags it, and the finger stays down
 * until lift(), which has to come before another hold(). Input takes effect as frames run, so the
 * helpers run some after each step. scrolled() grows as the finger moves up or to the left, and
 * with negative wheel notches.
 */
#include "engine/canvas/Button.h"
#include "engine/canvas/RecyclingList.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Snappers.h"
#include "engine/canvas/Text.h"
#include "engine/scene/Template.h"
#include "tests/engine/canvas/CanvasFixture.h"

namespace {

// Rows of 100 units whose objects are named by their item.
class NumberList : public RecyclingList {
public:
    // Tied to the list itself, so a test changes the data alone and the rows follow.
    ListData<int> data{*this};
    // Counts the holders created, which shows whether rows are reused while scrolling.
    int made = 0;
    bool areItemsPages = false;  // each as long as the view
    void fill(int count) {
        std::vector<std::shared_ptr<int>> items;
        for (int i = 0; i < count; ++i) items.push_back(std::make_shared<int>(i));
        data.ResetItems(items);
    }
    // Reads the numbers back from the object names, not from the indexes, so a reused row that was
    // not updated for its new item shows up as a wrong number.
    std::vector<int> shown() const {
        std::vector<int> values;
        for (const auto& holder : visibleHolders()) values.push_back(std::stoi(holder->root->object().name));
        return values;
    }

protected:
    std::shared_ptr<ListHolder> createHolder(int index) override {
        ++made;
        const auto holder = std::make_shared<ListHolder>();
        holder->init(row->root(), content->object(), index);
        return holder;
    }
    void updateHolder(ListHolder& holder) override {
        // A holder is reused for other items, so the name comes from its present index and not
        // from the one it was created with.
        holder.root->object().name = std::to_string(*data[holder.itemIndex]);
    }
    float defaultSize(int) override { return areItemsPages ? view().rect().height : 100; }

private:
    std::shared_ptr<Template> row = Template::fromText("object Row\n  RectTransform\n");
};

class ScrollTest : public CanvasFixture {
protected:
    // A window of 400 x 400 in the middle of the screen.
    ScrollView& addView(Vec2 contentSize, Object* parent = nullptr) {
        auto& view = add<ScrollView>("View", {400, 400}, {}, parent);
        view.content = &rect(add("Content", contentSize, {}, &view.object()));
        view.content->setAnchor(Anchor::topLeft);
        view.content->setSizeDelta(contentSize);
        // The width alone picks the direction: 400 or less scrolls vertically, and 401 is enough
        // to make a view horizontal.
        view.vertical = contentSize.x <= 400;
        view.horizontal = !view.vertical;
        frames();
        return view;
    }
    // Moves the finger in equal steps with frames between them, so the view sees a speed as well
    // as a distance. With no steps it is a plain touch at the middle.
    void hold(Vec2 way, int steps) {
        gameInput().touch(0, middle);
        frames();
        for (int i = 1; i <= steps; ++i) {
            gameInput().moveTouch(0, middle + way * (static_cast<float>(i) / static_cast<float>(steps)));
            frames();
        }
    }
    void lift() {
        gameInput().releaseTouch(0);
        frames();
    }
    // Puts the mouse over the view first, since the wheel goes to what lies under it, and then
    // runs long enough for the movement to settle.
    void wheel(float notches) {
        gameInput().moveMouse(middle);
        gameInput().scroll(notches);
        headless.run(1);
    }
    const Vec2 middle{540, 960};
};

TEST_F(ScrollTest, AFlickRunsOnAndATouchCatchesItWithoutPressing) {
    ScrollView& view = addView({400, 5000});
    auto& button = add<Button>("Button", {400, 5000}, {}, &view.content->object());
    button.object().addComponent<Graphic>();
    hold({0, 150}, 5);
    EXPECT_NEAR(view.scrolled().y, 150, 0.1);
    lift();
    frames(10);
    EXPECT_GT(view.scrolled().y, 300);

    // This touch lands while the content is still running, so it stops the content and does not
    // count as a click. The next one finds it at rest and does click, which makes one click in
    // all.
    hold({}, 0);
    lift();
    const float caught = view.scrolled().y;
    frames(10);
    EXPECT_EQ(view.scrolled().y, caught);
    EXPECT_EQ(button.onClick.raisedCount(), 0);
    hold({}, 0);
    lift();
    EXPECT_EQ(button.onClick.raisedCount(), 1);
}

TEST_F(ScrollTest, ASecondFingerTakesOverWithoutALeap) {
    ScrollView& view = addView({400, 5000});
    hold({0, 150}, 5);
    const Vec2 other = middle - Vec2{0, 120};
    gameInput().touch(1, other);
    frames();
    gameInput().moveTouch(1, other + Vec2{0, 50});
    frames();
    gameInput().moveTouch(0, middle + Vec2{0, 160});
    frames();
    // The first finger brought 150 and the second adds its 50. The last 10 of the first finger no
    // longer count, or this would be 210.
    EXPECT_NEAR(view.scrolled().y, 200, 0.1);
}

TEST_F(ScrollTest, PulledBeyondItsEndItResistsAndSpringsBack) {
    ScrollView& view = addView({400, 1000});
    hold({0, -180}, 6);
    // The finger went 180 past the start but the content follows by less than 120, so the pull
    // meets resistance.
    EXPECT_THAT(view.scrolled().y, testing::AllOf(testing::Lt(-40), testing::Gt(-120)));
    lift();
    headless.run(1.5f);
    EXPECT_NEAR(view.scrolled().y, 0, 0.3);

    view.movement = ScrollMovement::Clamped;
    hold({0, -180}, 6);
    EXPECT_NEAR(view.scrolled().y, 0, 0.3);
}

TEST_F(ScrollTest, ADragAcrossASliderScrollsTheListAndLeavesItsValue) {
    ScrollView& view = addView({400, 1000});
    auto& slider = add<Graphic>("Slider", {400, 1000}, {}, &view.content->object()).object().addComponent<Slider>();
    slider.setValue(0.1f);
    // Without inertia the content stays where the finger leaves it.
    view.inertia = false;
    hold({10, 100}, 4);
    lift();
    EXPECT_GT(view.scrolled().y, 50);
    EXPECT_FLOAT_EQ(slider.value(), 0.1f);
    view.setScrolled({});
    hold({100, 10}, 4);
    lift();
    EXPECT_EQ(view.scrolled().y, 0);
    // The slider spans 340 to 740 on the screen and the finger ends at 640, so the value is 300 /
    // 400 = 0.75.
    EXPECT_FLOAT_EQ(slider.value(), 0.75f);
}

TEST_F(ScrollTest, DragsAndWheelGoToTheViewThatCanMoveThatWay) {
    ScrollView& outer = addView({400, 1000});
    ScrollView& strip = addView({600, 400}, &outer.content->object());
    // Keeps the strip at the top of the outer content, so that it lies under the middle of the
    // screen, where the gestures start, and still does after the outer view has moved by 100.
    rect(strip.object()).setAnchor(Anchor::top);
    outer.inertia = strip.inertia = false;
    hold({-100, 20}, 4);
    lift();
    EXPECT_NEAR(strip.scrolled().x, 100, 0.1);
    EXPECT_EQ(outer.scrolled().y, 0);
    hold({20, 100}, 4);
    lift();
    EXPECT_NEAR(strip.scrolled().x, 100, 0.1);
    EXPECT_NEAR(outer.scrolled().y, 100, 0.1);

    // The strip can move 200 and stands at 100, so it takes this notch and stops at its end. The
    // next notch passes on to the outer view.
    wheel(-1);
    EXPECT_NEAR(strip.horizontalNormalizedPosition(), 1, 1e-3);
    wheel(-1);  // the strip is at its end
    EXPECT_NEAR(outer.scrolled().y, 100 + outer.wheelStep, 0.1);
}

TEST_F(ScrollTest, PagesTurnByFlickAndWheelAndEveryStartHasItsEnd) {
    ScrollView& view = addView({401, 400});
    auto& pages = view.object().addComponent<PageSnapper>();
    for (int i = 0; i < 4; ++i) pages.addPage(add("Page", {1, 1}));
    // A flick of 60 turns the page although it is far less than half of the 400 between pages.
    hold({-60, 0}, 3);
    lift();
    headless.run(1);
    EXPECT_EQ(pages.currentPage(), 1);
    EXPECT_NEAR(view.scrolled().x, 400, 0.3);
    wheel(-1);
    EXPECT_NEAR(view.scrolled().x, 800, 0.3);

    pages.goToPage(2);
    pages.goToPage(9);
    pages.goToPage(3);
    // No frame has run since the last call, so this cuts a turn short. Its end must still be
    // raised, to match the three starts.
    view.object().setActive(false);
    EXPECT_EQ(pages.onChangeStart.raisedCount(), 3);
    EXPECT_EQ(pages.onChangeEnd.raisedCount(), 3);
    // The removed page is handed back and is the caller's to destroy. It was the last one and the
    // current one, so the page before it becomes current.
    destroy(pages.removePage(3));
    EXPECT_EQ(pages.currentPage(), 2);
}

TEST_F(ScrollTest, APressOnAPageAtTheSideTurnsToIt) {
    auto& pages = addView({401, 400}).object().addComponent<PageSnapper>();
    pages.pageSize = 200;
    for (int i = 0; i < 4; ++i) pages.addPage(add("Page", {1, 1}));
    // Pages of 200 leave room beside the current one in a window of 400, so this press meets a
    // neighbour.
    gameInput().touch(0, middle + Vec2{150, 0});
    frames();
    lift();
    EXPECT_EQ(pages.currentPage(), 1);
}

TEST_F(ScrollTest, AListKeepsRowsForWhatIsInViewAndHoldsThatStillWhenItemsComeBefore) {
    auto& list = add<NumberList>("List", {400, 400});
    list.fill(10000);
    frames();
    EXPECT_THAT(list.shown(), testing::ElementsAre(0, 1, 2, 3));
    // Puts the middle of the item at the middle of the view. Row 5000 then covers 150 to 250 of
    // the 400, which leaves half a row showing at either end and so needs five rows.
    list.scrollTo(5000, 0.5f, 0.5f);
    EXPECT_THAT(list.shown(), testing::ElementsAre(4998, 4999, 5000, 5001, 5002));
    EXPECT_NEAR(screenPosition(*list.visibleHolder(5000)->root).y, 960, 0.2);

    // These change the length above the view by +100, -10000 and +200. The scroll position has to
    // move by the same amount, or row 5000 would jump.
    list.data.InsertOneAtStart(std::make_shared<int>(-1));
    list.data.RemoveItems(10, 100);
    list.changeItemSize(0, 300, false);
    EXPECT_NEAR(screenPosition(rect(find("5000"))).y, 960, 0.2);
    // Item 5000 now has index 5000 + 1 - 100 = 4901. The rows below close the gap.
    list.data.RemoveOne(4901);
    EXPECT_THAT(list.shown(), testing::ElementsAre(4998, 4999, 5001, 5002, 5003));
    EXPECT_EQ(list.made, 5);

    list.fill(2);
    EXPECT_THAT(list.shown(), testing::ElementsAre(0, 1));
}

TEST_F(ScrollTest, EverySmoothScrollIsDoneOnceHoweverItEnds) {
    auto& list = add<NumberList>("List", {400, 400});
    list.fill(100);
    frames();
    // The ways a smooth scroll can end: by arriving, by a jump, by new items, by a finger and by
    // being switched off. The last leaves the list inactive, so it has to stay last.
    const std::function<void()> endings[] = {[&] { headless.run(1); }, [&] { list.scrollTo(3); },
                                             [&] { list.fill(50); }, [&] { hold({0, 50}, 2), lift(); },
                                             [&] { list.object().setActive(false); }};
    for (const auto& end : endings) {
        int done = 0, refused = 0;
        list.smoothScrollTo(40, 0.5f, 0, 0, [&] { ++done; }, true);
        // With false as its last argument this call does not displace the scroll under way. Its
        // own callback still comes, so a caller waiting for it is not left hanging.
        list.smoothScrollTo(0, 0.5f, 0, 0, [&] { ++refused; }, false);
        frames(2);
        EXPECT_EQ(std::pair(done, refused), std::pair(0, 1));
        end();
        EXPECT_EQ(done, 1);
        headless.run(1);
        EXPECT_EQ(done, 1);
    }
}

TEST_F(ScrollTest, ASnappedListRestsWithAnItemInTheMiddle) {
    auto& list = add<NumberList>("List", {400, 400});
    auto& snapper = list.object().addComponent<ListSnapper>();
    // Lets the first and last items reach the middle of the view, without which item 0 could not
    // rest there.
    list.centersEnds = true;
    list.fill(30);
    frames(2);
    EXPECT_EQ(snapper.middleItem(), 0);
    // The drag covers 1.7 rows and inertia carries the list further, so the snapper picks the item
    // from where the list will come to rest.
    hold({0, 170}, 5);
    lift();
    headless.run(3);
    const int reached = snapper.middleItem();
    EXPECT_GT(reached, 2);
    EXPECT_NEAR(screenPosition(*list.visibleHolder(reached)->root).y, 960, 1);
    EXPECT_EQ(snapper.SnappingEndedOrCancelled.raisedCount(), 1);
    wheel(1);
    EXPECT_EQ(snapper.middleItem(), reached - 1);
}

TEST_F(ScrollTest, AListOfPagesKeepsItsPageWhenItsSizeChanges) {
    auto& list = add<NumberList>("List", {400, 400});
    list.object().addComponent<ListSnapper>();
    list.centersEnds = list.areItemsPages = true;
    list.fill(5);
    frames(2);
    list.scrollTo(1, 0.5f, 0.5f);
    for (const float size : {1500.f, 300.f}) {
        rect(list.object()).setSizeDelta({size, size});
        frames(2);
        EXPECT_EQ(list.shown(), std::vector{1});
        EXPECT_EQ(list.visibleHolder(1)->root->rect().size(), Vec2(size, size));
        // Page 1 starts one page down, so the offset must follow the size. Had it stayed at 400, a
        // view of 1500 would show page 0.
        EXPECT_NEAR(list.scrolled().y, size, 0.1);
    }
}

}  // namespace
