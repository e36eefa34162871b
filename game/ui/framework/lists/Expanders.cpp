/*
 * Opens and folds rows and sections, keeps a frame beside its target, and finds free places on
 * pages. The two that fold flip their flag, kill the running tweens and start new ones from the
 * current state, so a click halfway turns the movement round. The frame is placed anew in each
 * frame of the game, in one method that picks the side and another that writes it.
 */
#include "game/ui/framework/lists/Expanders.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Text.h"
#include "engine/motion/TransformTweens.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/SceneObjectExtensions.h"
#include "game/ui/framework/lists/ScrollParts.h"

void ExpandableItem::describe(TypeDescription<ExpandableItem>& type) {
    type.name("ExpandableItem")
        .base<Component>()
        .field("keepInView", &ExpandableItem::keepInView)
        .field("contentMask", &ExpandableItem::contentMask, required)
        .field("content", &ExpandableItem::content, required)
        .field("arrow", &ExpandableItem::arrow)
        .field("layoutElement", &ExpandableItem::layoutElement)
        .field("animationLength", &ExpandableItem::animationLength)
        .operation("toggle", &ExpandableItem::toggle);
}

void ExpandableItem::toggle() {
    killTweensOf(*this);
    expanded = !expanded;
    const Vec2 size = expanded ? content->sizeDelta() : Vec2();
    // The mask hangs below the row's top at a negative y, so subtracting it adds the header. With
    // the mask at -60 and content 200 high, the row is 260 open and 60 closed.
    const float height = size.y - contentMask->anchoredPosition().y;
    tweenSizeDelta(*contentMask, size, animationLength, {.alsoOwnedBy = this});
    // The mask alone wouldn't move the neighbours; the preferred height makes the surrounding
    // layout follow.
    if (layoutElement)
        tween(*layoutElement, &LayoutElement::preferredHeight, &LayoutElement::setPreferredHeight, height,
              animationLength, {.alsoOwnedBy = this});
    if (arrow) turnArrow();
    if (!keepInView) keepInView = getComponentInParent<KeepInView>();
    // The tweens have only just begun, so the list is told the final height and not the present
    // one.
    if (keepInView) expanded ? keepInView->goToItem(rectOf(*this), height, false) : keepInView->cancel();
}

void ExpandableItem::turnArrow() {
    const auto turn = [this](float degrees) {
        // Turns by the difference to the angle already applied, which leaves the arrow's other
        // rotation alone. Stopped at 120 degrees, it goes back from 120 to 0.
        arrow->rotate({degrees - arrowAngle, 0, 0});
        arrowAngle = degrees;
    };
    tweenFrom(*arrow, arrowAngle, expanded ? 180.f : 0.f, animationLength, turn, {.alsoOwnedBy = this});
    if (auto* const picture = arrow->getComponent<Graphic>())
        picture->setColor(*parseColor(expanded ? "#3A87EFFF" : "#B3B3B3FF"));
}

void CollapsibleLayout::describe(TypeDescription<CollapsibleLayout>& type) {
    type.name("CollapsibleLayout")
        .base<Component>()
        .field("fullHeight", &CollapsibleLayout::openHeight)
        .field("toggleButton", &CollapsibleLayout::button)
        .operation("handleToggle", &CollapsibleLayout::handleToggle);
}

// Passes the described button through the setter, which hooks up its click and sets its label.
void CollapsibleLayout::onWake() { setToggleButton(button.get()); }

void CollapsibleLayout::setFullHeight(float height) {
    getOrAddComponent<LayoutElement>(object()).setPreferredHeight(openHeight = height);
}

void CollapsibleLayout::setToggleButton(Button* toggleButton) {
    // Uses the stored button and token, so it must come before the new button is stored. The old
    // button then no longer folds this layout, and setting the same one twice doesn't make a click
    // count double.
    if (button) button->onClick.remove(clicks);
    button = toggleButton;
    if (button) clicks = button->onClick.add(*this, [this] { handleToggle(); });
    updateToggleButtonUI();
}

void CollapsibleLayout::handleToggle() {
    // Without this, an earlier fold still under way would write the height as well.
    killTweensOf(*this);
    isCollapsed = !isCollapsed;
    tween(getOrAddComponent<LayoutElement>(object()), &LayoutElement::preferredHeight,
          &LayoutElement::setPreferredHeight, isCollapsed ? 0 : openHeight, 0.2f,
          {.ease = Ease::OutCubic, .alsoOwnedBy = this});
    updateToggleButtonUI();
}

void CollapsibleLayout::updateToggleButtonUI() {
    if (Text* const label = button ? button->getComponentInChildren<Text>() : nullptr)
        label->setText(isCollapsed ? "↓" : "↑");
}

void describe(EnumDescription<FrameAlignment>& type) {
    type.value("TOP", FrameAlignment::TOP)
        .value("RIGHT", FrameAlignment::RIGHT)
        .value("BOTTOM", FrameAlignment::BOTTOM)
        .value("LEFT", FrameAlignment::LEFT);
}

void FrameAlignmentController::describe(TypeDescription<FrameAlignmentController>& type) {
    type.name("FrameAlignmentController")
        .base<Component>()
        .field("targetAlignment", &FrameAlignmentController::targetAlignment)
        .field("padding", &FrameAlignmentController::padding)
        .field("frame", &FrameAlignmentController::frame, required)
        .field("arrow", &FrameAlignmentController::arrow)
        .operation("alignToRect", &FrameAlignmentController::alignToRect);
}

void FrameAlignmentController::onFrame() {
    if (!targetRect) return;
    const Rect room = rectOf(*this).rect(), own = targetRect->rect();
    // The target may have another parent, so its pivot is brought into this object's space. A
    // pivot at x = 100 with a rectangle from -40 to 40 gives edges at 60 and 140.
    const Vec2 pivot = xy(transform().toLocalPoint(targetRect->position()));
    const Rect target = Rect::fromMinMax(pivot + own.min(), pivot + own.max());
    // Left and right are taken as asked, without a test for room. The gap is the padding of the
    // frame's edge that faces the target: a right edge at 140 and a left padding of 10 put the
    // frame at 150.
    if (targetAlignment == FrameAlignment::RIGHT)
        return place({0, 0.5f}, {target.max().x + padding.left, target.center().y}, 270, {});
    if (targetAlignment == FrameAlignment::LEFT)
        return place({1, 0.5f}, {target.x - padding.right, target.center().y}, 90, {});

    const float height = frame->rect().height, below = target.y - padding.top, above = target.max().y + padding.bottom;
    const float x = frame->localPosition().x, arrowX = arrow ? arrow->localPosition().x : 0;
    // Each side gives way only when it doesn't fit, and the other one isn't tested. Asked for the
    // bottom with `below` at -160, a height of 100 and a room that ends at -250, the frame would
    // reach -260, so it goes above.
    if (targetAlignment == FrameAlignment::BOTTOM ? below - height >= room.y : above + height > room.max().y)
        place({0.5f, 1}, {x, below}, 180, {arrowX, -8});
    else
        place({0.5f, 0}, {x, above}, 0, {arrowX, 0});
}

void FrameAlignmentController::place(Vec2 pivot, Vec2 position, float arrowDegrees, Vec2 arrowPosition) const {
    // The position that follows is that of the pivot, so this decides which edge of the frame
    // touches it.
    frame->setPivot(pivot);
    frame->setLocalPosition(withZ(position, 0));
    if (!arrow) return;
    arrow->setLocalPosition(withZ(arrowPosition, 0));
    arrow->setLocalEulerAngles({0, 0, arrowDegrees});
}

void PageLayoutController::describe(TypeDescription<PageLayoutController>& type) {
    type.name("PageLayoutController").base<Component>().field("pageSections", &PageLayoutController::pageSections);
}

// Sections fill in list order, and one that loses its children becomes available again. Unset
// entries are passed over.
Object* PageLayoutController::getNextAvailableSlot() const {
    for (const auto& section : pageSections)
        if (section && section->childCount() == 0) return section.get();
    return nullptr;
}
