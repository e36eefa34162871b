/*
 * Feeds touches and mouse moves into the game's input and checks which objects get which events,
 * and in what order. Components with the pointer interfaces write the object's name and the event
 * into one shared list. taken() hands over what has gathered and empties it, so an expectation
 * covers the steps since the last one. touch(), move() and lift() run a frame each, in which the
 * input reaches the objects. Other tests ask the event system directly what lies under a point,
 * front first.
 */
#include "engine/canvas/Image.h"
#include "engine/canvas/Selectable.h"
#include "engine/graphics/Camera.h"
#include "engine/queries/SphereCollider.h"
#include "engine/types/TypeDescription.h"
#include "tests/engine/canvas/CanvasFixture.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> events;

// Self is the deriving class, so a recorder describes its own type while record() is shared.
template<class Self>
class Recorder : public Component {
public:
    static void describe(TypeDescription<Self>& type) { type.template base<Component>(); }

protected:
    void record(const char* event) { events.push_back(object().name + ' ' + event); }
};

class Pressed : public Recorder<Pressed>,
                public PointerDownHandler,
                public PointerUpHandler,
                public PointerClickHandler,
                public PointerEnterHandler,
                public PointerExitHandler {
    void onPointerDown(PointerEvent&) override { record("down"); }
    void onPointerUp(PointerEvent& event) override { record(event.dragging ? "up dragging" : "up"); }
    void onPointerClick(PointerEvent&) override { record("click"); }
    void onPointerEnter(PointerEvent&) override { record("enter"); }
    void onPointerExit(PointerEvent&) override { record("exit"); }
};

class Dragged : public Recorder<Dragged>, public BeginDragHandler, public DragHandler, public EndDragHandler {
    void onBeginDrag(PointerEvent&) override { record("begin"); }
    void onDrag(PointerEvent&) override { record("drag"); }
    void onEndDrag(PointerEvent&) override { record("end"); }
};

class Hole : public Recorder<Hole>, public HitFilter {
    bool isHit(Vec2 screen, const Camera*) const override { return screen.x > 540; }
};

// From the middle the list reaches 300 to each side and the button 100. The list is declared
// before the button because members are made in that order and the button needs it as its parent.
class PointerTest : public CanvasFixture {
protected:
    PointerTest() { events.clear(); }
    void touch(Vec2 at) { gameInput().touch(7, at), frames(); }
    void move(Vec2 to) { gameInput().moveTouch(7, to), frames(); }
    void lift() { gameInput().releaseTouch(7), frames(); }
    std::vector<std::string> taken() { return std::exchange(events, {}); }

    const Vec2 middle{540, 960};
    Object& list = add<Image>("List", {600, 600}).object();
    Object& button = add<Image>("Button", {200, 200}, {}, &list).object();
};

TEST_F(PointerTest, ReleaseGoesToThePressedObjectAndAClickNeedsThePointerOverIt) {
    button.addComponent<Pressed>();
    touch(middle);
    EXPECT_THAT(taken(), ElementsAre("Button enter", "Button down"));
    lift();  // no exit: that would cut the release effect short
    frames();
    EXPECT_THAT(taken(), ElementsAre("Button up", "Button click"));
    touch(middle);
    // 250 is off the button but still on the list. The button was pressed and gets the release all
    // the same, without a click.
    move(middle + Vec2{0, 250});
    lift();
    EXPECT_THAT(taken(), ElementsAre("Button enter", "Button down", "Button exit", "Button up"));
}

TEST_F(PointerTest, ADragOfTheListTakesThePressAwayFromItsButton) {
    button.addComponent<Pressed>();
    list.addComponent<Dragged>();
    touch(middle);
    // 5 pixels are too few for a drag, 20 are enough. Once the list takes over, the button gets
    // its release at once, so lifting the finger brings it neither a second one nor a click.
    move(middle + Vec2{5, 0});
    EXPECT_THAT(taken(), ElementsAre("Button enter", "Button down"));
    move(middle + Vec2{20, 0});
    EXPECT_THAT(taken(), ElementsAre("Button up dragging", "List begin", "List drag"));
    frames();
    EXPECT_THAT(taken(), IsEmpty());  // it didn't move
    lift();
    EXPECT_THAT(taken(), ElementsAre("List end"));
}

TEST_F(PointerTest, WhoDragsItselfKeepsItsReleaseAndClick) {
    button.addComponent<Pressed>();
    // Both handlers are on one object, so the drag takes nothing away: release and click still
    // come, ahead of the end of the drag.
    button.addComponent<Dragged>();
    touch(middle);
    move(middle + Vec2{20, 0});
    lift();
    EXPECT_THAT(taken(), ElementsAre("Button enter", "Button down", "Button begin", "Button drag", "Button up dragging",
                                     "Button click", "Button end"));
}

TEST_F(PointerTest, WhatIsGoneOrDisabledGetsNothingMore) {
    auto& handler = button.addComponent<Pressed>();
    touch(middle);
    // Drops the enter and down, so the empty list below speaks of the release alone.
    taken();
    handler.setEnabled(false);
    lift();
    EXPECT_THAT(taken(), IsEmpty());
    handler.setEnabled(true);
    touch(middle);
    destroy(&button);
    lift();
    EXPECT_THAT(taken(), ElementsAre("Button enter", "Button down"));
}

TEST_F(PointerTest, GroupsFiltersAndMasksLetTouchesThrough) {
    Object& cover = add("Cover", {1080, 1920});  // in front, so it is hit first
    cover.addComponent<Image>();
    auto& group = cover.addComponent<CanvasGroup>();
    const auto hit = [&](Vec2 at) { return eventSystem().raycastAll(at).at(0).object->name; };
    EXPECT_EQ(hit(middle), "Cover");
    // An invisible group still takes the touch; blocksRaycasts is what lets it through.
    group.alpha = 0;
    EXPECT_EQ(hit(middle), "Cover");
    group.blocksRaycasts = false;
    EXPECT_EQ(hit(middle), "Button");
    group.blocksRaycasts = true;
    // The hole is where x is 540 or less: 539 reaches the button, 541 stops at the cover.
    cover.addComponent<Hole>();
    EXPECT_EQ(hit(middle - Vec2{1, 0}), "Button");
    EXPECT_EQ(hit(middle + Vec2{1, 0}), "Cover");
    cover.setActive(false);
    // The button now spans 150 to 350 from the middle, past the list's edge at 300. Under the mask
    // 299 hits it and 301 does not, until a margin of 10 moves the cut to 310.
    rect(button).setAnchoredPosition({250, 0});
    auto& mask = list.addComponent<RectMask>();
    EXPECT_EQ(hit(middle + Vec2{299, 0}), "Button");
    EXPECT_THAT(eventSystem().raycastAll(middle + Vec2{301, 0}), IsEmpty());
    mask.margin.x = 10;
    EXPECT_EQ(hit(middle + Vec2{301, 0}), "Button");
}

TEST_F(PointerTest, ATouchBesideTwoControlsGoesToTheNearer) {
    button.setActive(false);
    Image& card = *list.getComponent<Image>();  // a control too
    Image& left = add<Image>("Left", {80, 80}, {-50, 0}, &list);
    Image& right = add<Image>("Right", {80, 80}, {50, 0}, &list);
    for (Image* const control : {&card, &left, &right}) {
        control->object().addComponent<Selectable>();
        // The small pictures then take touches up to 100 from their centres: Left from -150 to 50,
        // Right from -50 to 150. Where both reach, the nearer edge wins: at -1 Left is 9 away and
        // Right 11. At 151 neither reaches, and the card gets the touch.
        control->touchSize = 200;
    }
    const auto hit = [&](float x) { return eventSystem().raycastAll(middle + Vec2{x, 0}).at(0).object->name; };
    EXPECT_EQ(hit(-1), "Left");
    EXPECT_EQ(hit(1), "Right");
    EXPECT_EQ(hit(149), "Right");
    EXPECT_EQ(hit(151), "List");
    // Left now ends at its own edge, -10. At -11 the touch is on it, which beats Right's wider
    // reach; at -9 it is off it and goes to Right.
    left.touchSize = 0;
    EXPECT_EQ(hit(-11), "Left");
    EXPECT_EQ(hit(-9), "Right");
}

TEST_F(PointerTest, BallsAreTouchedThroughTheirCameraButNotThroughACanvas) {
    Object& eye = *createObject("Eye");
    auto& camera = eye.addComponent<Camera>();
    Object& ball = *createObject("Ball");
    ball.transform().setPosition({0, 0, 5});
    ball.layer = 3;
    ball.addComponent<SphereCollider>();
    ball.addComponent<Pressed>();
    // The list would stand before the ball. It comes back at the end to show that a canvas keeps a
    // touch from the ball even when nothing on it records one.
    list.setActive(false);
    swipe({middle});
    EXPECT_THAT(taken(), IsEmpty());
    // Until the camera's pick mask contains the ball's layer, a touch on the ball brings it
    // nothing.
    camera.pickMask = maskOf(3);
    swipe({middle});
    EXPECT_THAT(taken(), ElementsAre("Ball enter", "Ball down", "Ball up", "Ball click"));
    list.setActive(true);
    swipe({middle});
    EXPECT_THAT(taken(), IsEmpty());
}

TEST_F(PointerTest, TheMouseIsAPointerOfItsOwn) {
    button.addComponent<Pressed>();
    gameInput().moveMouse(middle);
    // A mouse hovers, so enter comes without a press. Exit comes when the mouse leaves, not with
    // the release.
    frames();
    EXPECT_THAT(taken(), ElementsAre("Button enter"));
    EXPECT_TRUE(eventSystem().isPointerOverUi(0));
    gameInput().pressMouse();
    frames();
    gameInput().releaseMouse();
    frames();
    EXPECT_THAT(taken(), ElementsAre("Button down", "Button up", "Button click"));
    gameInput().moveMouse({1, 1});
    frames();
    EXPECT_THAT(taken(), ElementsAre("Button exit"));
}

}  // namespace
