/*
 * Follows popups, questions, messages and notifications from opening to the promise that carries
 * their answer. Most tests open something, let it settle, act as a player would with taps and
 * keys, and then look at the promise and at the text on display. The rules they share are that a
 * promise is answered once and that the popup on top is dealt with first.
 */
#include "engine/device/Device.h"
#include "engine/graphics/Screen.h"
#include "engine/input/Input.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/TemplatePaths.h"
#include "game/ui/framework/popups/Notifications.h"
#include "tests/support/UITest.h"

namespace {

using Answer = std::optional<std::string>;

class PopupTest : public UITest {
protected:
    // Returns once the popup has settled, with its promise still pending. "store" is the id that
    // becomes the answer, and the reject button has none, so it gives an empty one.
    PopupPromise offer(bool hasCross = true) {
        GenericModalData data{.title = "Not enough coins",
                              .message =
                                  "This tour costs 6,000 coins to enter. Visit the store, or win a few matches "
                                  "in a lower tour.",
                              .showCloseButton = hasCross,
                              .headline = "Almost there",
                              .blackBoxMessage = "You need <sprite name=\"coins\"> <b>1,150</b> more",
                              .imageResourcePath = "art/piles/coins-3"};
        data.addRejectButton("Not now");
        data.addButton("store", "Go to store", [this] { ++timesActed; });
        const PopupPromise answer = ui().openGenericPopup(data);
        settle();
        return answer;
    }
    // A swipe with a single point is a tap. At 2 % of the screen's width and height it lies near a
    // corner, beside the popup.
    void tapBeside() { swipe({Screen::size() * 0.02f}); }

    int timesActed = 0;
};

TEST_F(PopupTest, EveryWayOutGivesOneAnswer) {
    const struct {
        const char* name;
        std::function<void()> leave;
        Answer answer;
    } ways[] = {
        {"accepted", [&] { picture("popup"), press("Go to store"), tryPress("Go to store"); }, "store"},
        {"declined", [&] { press("Not now"); }, {}},
        {"cross", [&] { press("Close"); }, {}},
        {"scrim", [&] { tapBeside(); }, {}},
        {"back key", [&] { pressBack(); }, {}},
        {"layer cleared", [&] { layer(LayerType::Popups).unloadAndDestroyAllViews().done(); }, {}},
    };
    for (const auto& way : ways) {
        const PopupPromise answer = offer();
        ASSERT_TRUE(answer.isPending());
        way.leave();
        settle();
        ASSERT_EQ(answer.state(), PromiseState::resolved) << way.name;
        // Leaving without a choice still resolves the promise, with an empty answer. A caller
        // therefore has to look at the value and cannot rely on a rejection.
        EXPECT_EQ(answer.value(), way.answer) << way.name;
        EXPECT_FALSE(sees("Almost there")) << way.name;
    }
    EXPECT_EQ(timesActed, 1);
}

// Switching off the cross also switches off closing by the scrim, so the player has to use a
// button.
TEST_F(PopupTest, WithoutACrossATapBesideItDoesNothing) {
    const PopupPromise answer = offer(false);
    tapBeside();
    settle();
    EXPECT_TRUE(answer.isPending());
}

TEST_F(PopupTest, ATapBesideItThatEndsTypingLeavesItOpen) {
    const PopupPromise answer = offer();
    // While the keyboard is open a tap beside the popup belongs to the typing. The same tap closes
    // the popup once the keyboard is gone.
    const auto typing = device().keyboard.open("Night Ow", {.shownByCaller = true});
    tapBeside();
    settle();
    EXPECT_TRUE(answer.isPending());
    typing->close();
    tapBeside();
    settle();
    EXPECT_FALSE(answer.isPending());
}

TEST_F(PopupTest, AButtonThatLeavesItOpenAnswersAtOnce) {
    GenericModalData data{.title = "Keep your cues safe", .useVerticalLayout = true};
    data.addButton({.id = "social", .text = "Social account", .buttonType = GenericButtonData::ButtonType::FACEBOOK});
    // With dismissOnClick off the first press settles the promise while the popup stays. The
    // callback runs on each press, hence two, but the answer remains "help" even after another
    // button closes it.
    data.addButton("help", "Help", [&] { ++timesActed; }).dismissOnClick = false;
    const PopupPromise answer = ui().openGenericPopup(data);
    settle();
    picture("popup-stacked");
    press("Help");
    press("Help");
    EXPECT_EQ(answer.value(), "help");
    EXPECT_EQ(timesActed, 2);
    press("Social account");
    EXPECT_TRUE(waitUntilGone("Keep your cues safe"));
}

TEST_F(PopupTest, TwoQuestionsInOneFrameAreBothAsked) {
    const Promise<bool> first = askPlayer("Leave the club?"), second = askPlayer("Sell the cue?");
    settle();
    // The later question lies on top, so this press answers second and the one after it answers
    // first.
    press("Yes");
    settle();
    picture("question");
    press("No");
    settle();
    EXPECT_TRUE(second.value());
    EXPECT_FALSE(first.value());
}

TEST_F(PopupTest, EnterClosesAMessageButAnswersNoQuestion) {
    const Promise<bool> question = askPlayer("Sell the cue?");
    const Promise<> message = tellPlayer("The league has ended.");
    settle();
    // The first Enter closes the message, which lies above. The second meets the question alone
    // and must leave it open, since Enter would otherwise choose for the player.
    for (int i = 0; i < 2; ++i) {
        gameInput().press(Key::Enter);
        gameInput().release(Key::Enter);
        settle();
    }
    EXPECT_FALSE(message.isPending());
    EXPECT_TRUE(question.isPending());
}

TEST_F(PopupTest, WhatOpensByItselfWaitsForAllOfThem) {
    offer().done();
    const Promise<bool> above = askPlayer("Sell the cue?");
    settle();
    const Task<> turn = untilPopupsAreClosed(ui().lifeToken());
    press("Yes");
    settle();
    // The question is gone but the offer below it is still open, so the wait goes on. It ends only
    // with the last popup.
    EXPECT_TRUE(turn.isRunning());
    press("Not now");
    settle();
    EXPECT_FALSE(turn.isRunning());
}

TEST_F(PopupTest, NotificationsOfOneTemplateFollowEachOther) {
    using Data = NotificationController::LoadData;
    const Promise<> first = ui().showNotification(Data{"Case unlocked", "A rare case is ready to be opened."});
    const Promise<> second = ui().showNotification(Data{.message = "Ilse is online"});
    ASSERT_TRUE(waitToSee("Case unlocked"));
    pictureAfter(1, "notification");
    // A toast does not join the queue of notifications: it is seen while the second notification
    // is still waiting its turn.
    showToast("Code copied");
    EXPECT_TRUE(waitToSee("Code copied", 10));
    EXPECT_FALSE(sees("Ilse is online"));
    ASSERT_TRUE(waitToSee("Ilse is online"));
    // By the time the second is visible, the first has resolved its promise and left the display,
    // so the two never share it.
    EXPECT_FALSE(first.isPending());
    EXPECT_FALSE(sees("Case unlocked"));
    EXPECT_TRUE(headless.runUntil(second));
    EXPECT_FALSE(ui().isMessageDisplayed(TemplatePaths::Notification));
    EXPECT_TRUE(layer(LayerType::Notification).views().empty());
}

}  // namespace
