/*
 * Drives a scrolling list that shows many models with few row objects, along with the parts that
 * attach to it: scrollbar, expandable rows, snapping, dots and buttons, and a separate grid
 * layout. addList builds the list from templates, and a test then hands models to list.data, lets
 * frames pass and reads positions and sizes back. A model names its template and may supply its
 * own holder, which fills the row. Most expected numbers follow from rows 100 high in a view of
 * 400.
 */
#include "engine/canvas/Button.h"
#include "engine/canvas/Text.h"
#include "game/core/events/PeriodicPing.h"
#include "game/ui/toolkit/TavToggle.h"
#include "game/ui/toolkit/lists/LayoutHelpers.h"
#include "game/ui/toolkit/lists/ScrollNavigation.h"
#include "game/ui/toolkit/lists/TavGeneralScrollAdapter.h"
#include "tests/game/ui/toolkit/ToolkitFixture.h"

namespace {

using Models = std::vector<std::shared_ptr<SimpleBaseModel>>;

struct WordsHolder : SimpleBaseVH {
    void UpdateViews(SimpleBaseModel& model) override;
};
struct WordsModel : SimpleBaseModel {
    explicit WordsModel(std::string words) : SimpleBaseModel("Words"), words(std::move(words)) {}
    // The list asks the model for its holder, so a WordsHolder is paired with a WordsModel; the
    // cast in UpdateViews rests on that.
    std::shared_ptr<SimpleBaseVH> GetNewModelViewHolder() const override { return std::make_shared<WordsHolder>(); }
    std::string words;
};
// Defined down here because it needs the whole of WordsModel, which in turn needs WordsHolder.
void WordsHolder::UpdateViews(SimpleBaseModel& model) {
    root->getComponent<Text>()->setText(static_cast<WordsModel&>(model).words);
}

class ScrollAdapterTest : public ToolkitFixture {
protected:
    // `more` comes right after the line of the adapter: text indented by four spaces sets further
    // fields of the adapter, and text indented by two adds components and children beside it.
    TavGeneralScrollAdapter& addList(const std::string& more = "") {
        return show<TavGeneralScrollAdapter>("  TavGeneralScrollAdapter  scrollItems=[Row, Head, Words]\n" + more + R"(
  object Row  size=(100, 100)
    Graphic
    Button
    TavGeneralExpandableItemAction  expandCollapseButton=.  expandContent=./More  scrollToAfterExpand=false
    TavGeneralEquipItemAction
    object More
  object Head  size=(100, 20)
    TavGeneralLayoutElement  sizeType=HEIGHT  minSize=50
  object Words  size=(100, 10)
    Text  fontSize=40
    ContentSizeFitter  verticalFit=PreferredSize
  object Detail  active=false)");
    }
    static Models rows(int count) {
        Models models;
        for (int i = 0; i < count; ++i) models.push_back(std::make_shared<BasicModel>("Row"));
        return models;
    }
    // Only for an index that has a visible holder, since the result is used unchecked.
    static Object& rowOf(const TavGeneralScrollAdapter& list, int index) {
        return Ref(list.visibleHolder(index)->root)->object();
    }
};

TEST_F(ScrollAdapterTest, AThousandModelsShareAFewRowsByTemplate) {
    auto& list = addList();
    Models models = rows(1000);
    // The template is called Head, so names are matched without regard to case.
    for (int i = 0; i < 1000; i += 5) models[i] = std::make_shared<BasicModel>("head");
    list.data.ResetItems(models);
    const Promise<> scrolled = list.ScrollTo(900);
    ASSERT_TRUE(headless.runUntil(scrolled));
    // Five models take 4 * 100 + 50 = 450, as a Head counts with its minSize of 50 and not its
    // height of 20. Above row 900 there are 900 / 5 = 180 such groups.
    EXPECT_NEAR(list.scrolled().y, 180 * 450, 0.1);
    EXPECT_LE(list.content->object().childCount(), 8);
    // Head has no Button, so this shows that a reused row went to a model of its own template.
    for (const auto& holder : list.visibleHolders())
        EXPECT_EQ(holder->root->getComponent<Button>() != nullptr, holder->itemIndex % 5 != 0);

    // Row 3 is far out of view; its flag has to be cleared in the model, without a row to do it.
    list.data[3]->isEquipped = true;
    list.OnEquipAndUpdate(901);
    EXPECT_FALSE(list.data[3]->isEquipped);
    EXPECT_EQ(rowOf(list, 901).getComponent<TavGeneralEquipItemAction>()->OnEquip.raisedCount(), 1);

    const Object* const row = &rowOf(list, 901);
    list.data.ResetItems(models);
    frames();
    EXPECT_EQ(&rowOf(list, 901), row) << "a refreshed list would load all its pictures anew";
}

TEST_F(ScrollAdapterTest, RowsWithAFitterAreMeasuredAndAScrollToTheEndGetsThere) {
    auto& list = addList();
    Models models;
    // Odd models have three lines and even ones a single line, while the template is just 10 high,
    // so the sizes below must come from measuring the text.
    for (int i = 0; i < 200; ++i) models.push_back(std::make_shared<WordsModel>(i % 2 ? "one\ntwo\nthree" : "one"));
    list.data.ResetItems(models);
    frames();
    EXPECT_NEAR(list.itemSize(1), 3 * list.itemSize(0), 10);
    EXPECT_GT(list.itemSize(0), 40);
    // With true as third argument the list jumps instead of gliding. It must still come to rest at
    // the very end, although the rows on the way have not been shown.
    list.ScrollTo(199, false, true).done();
    frames();
    EXPECT_NEAR(list.scrolled().y, list.range().y, 0.1);
    EXPECT_NE(list.visibleHolder(199), nullptr);

    list.ScrollTo(100, false, true).done();
    frames();
    list.data.ResetItems(models);
    frames();
    EXPECT_NE(list.visibleHolder(100), nullptr) << "refreshed, it stays where it is";

    // These two models were measured before under the same indices, and a reset must not leave
    // them at the template's height of 10.
    list.data.ResetItems(Models{models[0], models[1]});
    frames();
    EXPECT_GT(list.itemSize(0), 40) << "the same models are measured again";
}

TEST_F(ScrollAdapterTest, AScrollThatIsAskedForOnNewItemsOrStoredForLaterArrives) {
    auto& list = addList();
    frames();
    // The scroll is asked for from inside the refresh, when the list has just received its items.
    // Row 10 begins at 10 * 100 = 1000.
    list.ItemsRefreshed.addOnce(list, [&] { list.ScrollTo(10).done(); });
    list.data.ResetItems(rows(50));
    headless.run(0.3f);
    EXPECT_NEAR(list.scrolled().y, 1000, 0.1);

    // With true as second argument the index is only stored, so the list stays at 1000 until
    // ScrollToRequestedIndex.
    list.ScrollTo(20, true).done();
    headless.run(0.3f);
    EXPECT_NEAR(list.scrolled().y, 1000, 0.1);
    list.ScrollToRequestedIndex();
    // Switching the list off during the scroll puts it at its goal of 20 * 100 at once.
    list.object().setActive(false);
    EXPECT_NEAR(list.scrolled().y, 2000, 0.1);
}

TEST_F(ScrollAdapterTest, AScrollbarShowsThePlaceAndDragsTheList) {
    auto& list = addList(R"(    content=Content
  TavGeneralInstantiation  instantiationItems=[{itemTemplate: Row, duplicate: 15}]
  object Content
  object Bar  at=(150, 0)  size=(40, 400)
    Graphic
    Scrollbar  scrollView=/  handleRect=Bar/Handle
    object Handle)");
    frames(3);
    const RectTransform& handle = rect(find("Handle"));
    // The handle covers 400 / 1600 = 0.25 of the bar: the template and its 15 duplicates make 16
    // rows of 100. At the start of the list it lies at the top.
    EXPECT_EQ(std::pair(handle.anchorMin().y, handle.anchorMax().y), std::pair(0.75f, 1.f));
    // The finger moves down 150 of the bar's 400. That is 0.375 of the content, or 600, and the
    // handle goes from 0.75 to 0.375.
    swipe({{690, 1110}, {690, 1060}, {690, 1010}, {690, 960}});
    EXPECT_NEAR(list.scrolled().y, 600, 1);
    EXPECT_NEAR(handle.anchorMin().y, 0.375, 0.01);
}

TEST_F(ScrollAdapterTest, ExpandingOneItemCollapsesTheOtherInStep) {
    auto& list = addList();
    Models models;
    for (int i = 0; i < 20; ++i) {
        // An open row is 100 + 80 = 180 high.
        const auto model = std::make_shared<OptimizedExpandableModel>(80, "Row");
        model->contentItems = {list.object().findChild("Detail")};
        models.push_back(model);
    }
    list.data.ResetItems(models);
    frames();
    // Looks the row up anew on each call, as the object that shows an index can change with
    // scrolling.
    const auto contents = [&](int index) { return rowOf(list, index).findChild("More")->childCount(); };
    press(rowOf(list, 0));
    headless.run(0.3f);
    EXPECT_EQ(std::pair(list.itemSize(0), contents(0)), std::pair(180.f, 1));

    press(rowOf(list, 1));
    frames(3);
    EXPECT_THAT(list.itemSize(1), testing::AllOf(testing::Gt(100), testing::Lt(180)));
    // One row shrinks by as much as the other grows, so the sum stays 180 + 100 at each moment and
    // the rows below don't jump.
    EXPECT_NEAR(list.itemSize(0) + list.itemSize(1), 280, 0.1);
    headless.run(0.3f);
    EXPECT_EQ(list.getIndexOfCurrentlyExpandedItem(), 1);
    EXPECT_EQ(std::pair(contents(0), contents(1)), std::pair(0, 1));

    // Row 1 stays expanded while out of view, but the object that showed it may now serve another
    // model and must have given its Detail up.
    list.ScrollTo(15, false, true).done();
    for (const auto& holder : list.visibleHolders()) EXPECT_EQ(contents(holder->itemIndex), 0);
    list.ScrollTo(0, false, true).done();
    EXPECT_EQ(contents(1), 1);
    // Removing an unrelated row collapses the open one at once, in size and in contents.
    list.data.RemoveOne(10);
    EXPECT_EQ(std::pair(list.itemSize(1), contents(1)), std::pair(100.f, 0));
}

TEST_F(ScrollAdapterTest, ACarouselTellsItsSelectionToDotsAndButtonsAndMovesOnByItself) {
    createObject("Hub")->addComponent<EventHub>();
    createObject("Ping")->addComponent<PeriodicPing>();
    auto& list = addList(R"(    centersEnds=true
  TavGeneralScrollSnap
  TavGeneralScrollPagination  paginationTemplate=Dot  paginationParent=Dots
  TavGeneralScrollButtonNavigation  nextButton=Next
  object Next
    Button
  object Dots
  object Dot  active=false
    TavToggle)");
    auto& snap = *list.getComponent<TavGeneralScrollSnap>();
    // Off and on again before there are items, so what follows runs on components that have been
    // enabled a second time.
    for (const bool active : {false, true}) list.object().setActive(active);
    std::vector<int> selected;
    // Added before the items, so that the first selection, 0, is heard as well.
    snap.onSelectedIndexChangedEvent.add(snap, [&](int index) { selected.push_back(index); });
    list.data.ResetItems(rows(3));
    frames(3);
    Object& dots = find("Dots");
    dots.child(2)->getComponent<TavToggle>()->pointerClick.raise();
    EXPECT_FALSE(snap.GotoIndex(0).isPending()) << "refused while the other one runs";
    headless.run(0.5f);
    EXPECT_TRUE(dots.child(2)->getComponent<TavToggle>()->isOn());
    EXPECT_EQ(list.getComponent<TavGeneralScrollButtonNavigation>()->onNextOn.raisedCount(), 1);
    // Going from 0 to 2 also reports the row passed on the way. The refused request adds neither a
    // selection nor an ended event.
    EXPECT_THAT(selected, testing::ElementsAre(0, 1, 2));
    EXPECT_EQ(snap.SnappingEndedOrCancelled.raisedCount(), 1);

    snap.StartAutoScroll(AutoScrollType::INCREMENT, 2);
    // The interval of 2 seconds isn't over yet. When it is, going on from the last row leads back
    // to 0.
    headless.run(1.5f);
    EXPECT_EQ(snap.GetCurrentSnappedIndex(), 2);
    EXPECT_TRUE(headless.runUntil([&] { return snap.GetCurrentSnappedIndex() == 0; }, 240));
    // A single row leaves nothing to choose, so the dots are hidden.
    list.data.ResetItems(rows(1));
    frames();
    EXPECT_FALSE(dots.isActive());
}

TEST_F(ScrollAdapterTest, AGridDealsItsChildrenOutToColumnsThatStackOnTheirOwn) {
    // Child i is 10 * i high. With 5 children in 2 columns the first column holds 1, 3 and 5: 10 +
    // 30 + 50 and two gaps of 10 make 110, and child 5 begins at 10 + 10 + 30 + 10 = 60. In the
    // last case the third column stays empty and adds nothing to the height.
    const struct {
        int children, columns;
        float height;
        Vec2 lastCorner;  // from the grid's upper left one
    } cases[] = {{5, 2, 10 + 30 + 50 + 20, {0, 60}}, {7, 3, 10 + 40 + 70 + 20, {0, 70}}, {2, 3, 20, {140, 0}}};
    for (const auto& row : cases) {
        auto& grid = show<ResponsiveGridLayoutGroup>(
            "  ResponsiveGridLayoutGroup  spacing=(20, 10)\n  ContentSizeFitter  verticalFit=PreferredSize");
        grid.setColumns(row.columns);
        for (int i = 1; i <= row.children; ++i)
            add<LayoutElement>("Cell", {}, {}, &grid.object()).setPreferredHeight(10.f * static_cast<float>(i));
        frames();
        const RectTransform& last = rect(*grid.object().child(row.children - 1));
        EXPECT_EQ(rect(grid.object()).rect().height, row.height);
        EXPECT_EQ((Vec2{last.offsetMin().x, -last.offsetMax().y}), row.lastCorner);
        // The grid is 400 wide: (400 - 20) / 2 = 190 for two columns, and (400 - 2 * 20) / 3 = 120
        // for three.
        EXPECT_EQ(last.rect().width, row.columns == 2 ? 190 : 120);
    }
}

}  // namespace
