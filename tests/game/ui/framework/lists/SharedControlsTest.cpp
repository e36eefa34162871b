/*
 * These tests open shared controls on a real screen and use them by touch, by typed text and by
 * direct calls. Each test writes its screen as template lines, gets the control back from
 * openWith, acts on it, lets frames or time pass and then checks events, visible words and state.
 * The sort and filter tests add a fixture whose widget already has its data, and work through its
 * modal and the on-screen keyboard.
 */
#include "engine/canvas/Image.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Toggle.h"
#include "engine/device/Device.h"
#include "engine/graphics/PropertySet.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/input/Input.h"
#include "engine/preferences/Preferences.h"
#include "game/ui/framework/lists/Badges.h"
#include "game/ui/framework/lists/CustomScreenshot.h"
#include "game/ui/framework/lists/Effects.h"
#include "game/ui/framework/lists/PressEffects.h"
#include "game/ui/framework/lists/SortAndFilter.h"
#include "game/ui/framework/lists/Tabs.h"
#include "game/ui/framework/lists/TweenSlider.h"
#include "tests/support/UITest.h"

namespace {

class SharedControlsTest : public UITest {
protected:
    // A screen with these lines in it.
    template<class T>
    T& openWith(const std::string& lines) {
        // The lines are placed under the object Test, so they must be indented by two spaces or
        // more.
        addTemplate("Test", "object Test\n  RectTransform  anchor=fill\n  UIScreen\n" + lines + "\n");
        return *Ref(openScreen("Test").getComponentInChildren<T>());
    }
    void enter(const std::string& text) {
        gameInput().type(text);
        frames(3);
    }
    // The chip or button of the modal that shows these words.
    void pressWords(const std::string& words) {
        // Only the popup layer is searched, since the widget below can show the same words on its
        // tags. A text counts only if something selectable holds it, which leaves out headings.
        // FAIL ends this helper but not the calling test.
        for (const Text* const text : layer(LayerType::Popups).object().getComponentsInChildren<Text>())
            if (text->text() == words && text->getComponentInParent<Selectable>()) return press(text->object());
        FAIL() << words;
    }
};

TEST_F(SharedControlsTest, TheKitsTabsTellWhichOneThePlayerChose) {
    auto& tabs = openWith<UITabGroup>(R"(  use widgets/Tabs
    use widgets/Tab as Cues  isOn=true
    use widgets/Tab as Balls)");
    std::vector<int> chosen;
    tabs.onTabSelected.add(tabs, [&](int index, UISelectableBase&) { chosen.push_back(index); });
    // Cues is on from the start, so the first press reports nothing, nor does the second press on
    // Balls. That leaves index 1 and then 0.
    for (const char* const name : {"Cues", "Balls", "Balls", "Cues"}) press(name);
    // A choice made by code switches the toggles but isn't reported as the player's.
    tabs.setSelected(1);
    EXPECT_THAT(chosen, testing::ElementsAre(1, 0));
    EXPECT_TRUE(find<Toggle>("Balls").isOn());
    EXPECT_FALSE(find<Toggle>("Cues").isOn());
}

TEST_F(SharedControlsTest, APressEffectButtonReleasesAfterItsPopAndNeverWhileItIsLocked) {
    auto& button = openWith<PressEffectButton>("  object Buy\n    Graphic\n    PressEffectButton");
    press("Buy");
    // The release waits for the pop animation, so right after the press only onPress has been
    // raised.
    EXPECT_EQ(std::pair(button.onPress.raisedCount(), button.onRelease.raisedCount()), std::pair(1, 0));
    headless.run(0.3f);
    button.setInteractable(false);
    // A plain touch at the middle of the screen, where the button lies. Both counts must stay at 1
    // although there is time for another pop.
    swipe({Screen::size() / 2});
    headless.run(0.3f);
    EXPECT_EQ(std::pair(button.onPress.raisedCount(), button.onRelease.raisedCount()), std::pair(1, 1));
}

TEST_F(SharedControlsTest, ABadgeCountsWhatItsKindHasNotSeen) {
    // Not valid JSON. What was seen is then taken as nothing, so both items count as new.
    preferences().setString("News", "{damaged");
    auto& badge = openWith<BadgeController>("  BadgeController  badge=Badge\n  use widgets/Badge");
    badge.setAmountIfNeeded("News", {"a", "b"});
    EXPECT_TRUE(sees("2"));
    badge.markSeen();
    EXPECT_FALSE(badge.badge->isActive());

    // A second controller for the same kind, to which no badge is assigned. It finds b already
    // seen through the preferences, and c counts once although it is listed twice.
    auto& later = createObject("Later")->addComponent<BadgeController>();
    later.setAmountIfNeeded("News", {"b", "c", "c"});
    EXPECT_THAT(later.getUnseenItems(), testing::ElementsAre("c"));
    EXPECT_EQ(later.getAmount(), 1);
}

TEST_F(SharedControlsTest, EveryFillOfABarSettlesItsPromise) {
    auto& bar = openWith<BasicProgressBarController>("  use widgets/ProgressBar  look=counted");
    const Promise<> first = bar.setFillAmount(7, 10);
    frames(5);
    // A newer fill takes over while the first is still moving. The first promise resolves rather
    // than fails, so whoever awaits it carries on.
    const Promise<> second = bar.setFillAmount(12, 12, 7, false, " wins");
    EXPECT_EQ(first.state(), PromiseState::resolved);
    ASSERT_TRUE(headless.runUntil(second));
    EXPECT_TRUE(sees("12/12 wins"));
    EXPECT_EQ(bar.tweenSlider->onSliderHitMax.raisedCount(), 1);

    // A maximum of zero must be bearable too. Unlike a newer fill, Kill rejects the pending
    // promise with a CancelledException.
    const Promise<> third = bar.setFillAmount(1, 0);
    bar.tweenSlider->Kill(false);
    EXPECT_TRUE(failureAs<CancelledException>(third.failure()));
}

TEST_F(SharedControlsTest, APooledPictureMovesThroughItsSlotAndGivesItBack) {
    auto& animator = openWith<PooledRawImageUVAnimator>(
        "  object Stripes\n    RawImage\n    PooledRawImageUVAnimator  optimizationHandling=optimizeWhenPossible  "
        "forceAnimatedShader=true");
    RawImage& picture = *animator.getComponent<RawImage>();
    EXPECT_EQ(picture.mesh().vertices[0].uv[1].x, 1);
    // Reads the shared array afresh on each call, because the animator rewrites it as frames run.
    const auto slot = [] { return globalProperties().getVectorArray(propertyId("_Animated_UV_Pool_UI")).at(0); };
    frames();
    const float offset = slot().z, own = picture.uvRect().x;
    frames(30);
    EXPECT_NEAR(slot().z - offset, 0.5, 0.01);
    // The movement happens in the shared slot alone; the picture's own rectangle stays put while
    // the slot advances by 0.5 in 30 frames.
    EXPECT_EQ(picture.uvRect().x, own);
    destroy(&animator.object());
    frames(2);
    // A destroyed animator clears its slot, so that another picture can have it.
    EXPECT_EQ(slot(), Vec4());
}

TEST_F(SharedControlsTest, APictureToShareIsAsLargeAsTheScreenWouldShowIt) {
    Screen::setResolution(540, 960, false);
    const auto shared = CustomScreenshot::overlayText(std::make_shared<Texture>(512, 256), "K7-Q2");
    // At this resolution a unit of the layout is half a pixel, so 512 by 256 becomes 256 by 128.
    EXPECT_EQ(std::pair(shared->width(), shared->height()), std::pair(256, 128));
}

TEST_F(SharedControlsTest, AStripShowsAnEditWithoutAFieldUntilItEndsOrIsLetGo) {
    auto edit = device().keyboard.open("Good");
    // Typing continues behind the text the edit was opened with.
    enter(" game");
    EXPECT_TRUE(sees("Good game"));
    press("DoneTyping");
    frames();
    EXPECT_EQ(edit->status(), KeyboardStatus::Done);
    EXPECT_FALSE(sees("Good game"));

    edit = device().keyboard.open("Again");
    frames(2);
    // Dropping the last handle closes the keyboard, with no Done or cancel needed.
    edit = nullptr;
    frames(2);
    EXPECT_FALSE(device().keyboard.isVisible());
    EXPECT_FALSE(sees("Again"));
}

class SortAndFilterTest : public SharedControlsTest {
protected:
    // The widget member is opened before this body runs, although it is declared below it. RECENT
    // is both among the sorts and the one chosen at first, and reset() starts each test from
    // there.
    SortAndFilterTest() {
        const SimpleSort recent("RECENT", true);
        widget.setData({SimpleFilter("FAVORITE"), SimpleFilter("COMBO"), SimpleFilter("PREMIUM"), SimpleFilter("CAROM"),
                        SimpleFilter("STANDARD")},
                       {recent, SimpleSort("RELEASE", false), SimpleSort("NAME", true), SimpleSort("BANK", false)},
                       recent);
        widget.reset();
    }
    SortAndFilterWidget& widget = openWith<SortAndFilterWidget>("  use Prefabs/Components/ui_pool_sort_filter_bar");
};

TEST_F(SortAndFilterTest, OnlyApplyingGivesTheChoicesToTheWidgetAndATagTakesOneBack) {
    press("Options");
    settle();
    for (const char* const words : {"Newest", "Premium", "Favourites"}) pressWords(words);
    // Two filters are counted; the sort is not. The modal keeps these choices to itself, so the
    // widget still reports none until Apply.
    EXPECT_TRUE(sees("(2)"));
    EXPECT_TRUE(widget.getSelectedFilters().empty());
    press("Apply");
    settle();
    EXPECT_EQ(widget.getSelectedSort()->Id(), "RELEASE");
    EXPECT_FALSE(widget.isSortAscending());

    // The tags follow the order of the filters in setData, not that of the presses. FAVORITE
    // therefore comes first although Premium was pressed before it, and removing it leaves
    // PREMIUM.
    press(*widget.filterContent->child(0));
    ASSERT_EQ(widget.getSelectedFilters().size(), 1u);
    EXPECT_EQ(widget.getSelectedFilters()[0].Id(), "PREMIUM");
    EXPECT_FALSE(sees("Favourites"));
    // One for Apply and one for the removed tag.
    EXPECT_EQ(widget.onUpdateSortAndFilter.raisedCount(), 2);
}

TEST_F(SortAndFilterTest, TheLastWordFollowsTheKeyboardAndAnEmptyOneIsDropped) {
    press("Search");
    enter("Gold");
    swipe({Screen::size() * 0.5f});  // on what was found
    frames(2);
    press("Search");
    enter("x");
    // The second word is already listed while it is being typed, before the keyboard has closed.
    EXPECT_THAT(widget.getSearchKeywords(), testing::ElementsAre("Gold", "x"));
    // Backspace empties the word and Enter ends the edit, upon which the empty word is dropped.
    for (const char* const typed : {"\b", "\n"}) enter(typed);
    EXPECT_THAT(widget.getSearchKeywords(), testing::ElementsAre("Gold"));
    // The tag writes the word in small letters and quotes, while the keyword keeps its capital.
    EXPECT_TRUE(sees("\"gold\""));
    widget.reset();
    EXPECT_FALSE(sees("gold"));
}

}  // namespace
