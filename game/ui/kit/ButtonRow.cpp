/*
 * Lays out buttons in a row or a stack, in passes that depend on one another. The horizontal input
 * pass collects the children, the horizontal layout pass then decides isStacked from the width at
 * hand, and the vertical passes use that decision for heights and positions.
 */
#include "game/ui/kit/ButtonRow.h"

#include <algorithm>

#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"

static float heightOf(const RectTransform& button) { return layoutSizesOf(button.object(), Axis::vertical).preferred; }

void ButtonRow::describe(TypeDescription<ButtonRow>& type) {
    type.name("ButtonRow")
        .base<LayoutGroup>()
        .field("spacing", &ButtonRow::spacing)
        .field("stacked", &ButtonRow::stacked);
}

float ButtonRow::sharedWidth() const {
    const float room = rectTransform().rect().width - padding().along(Axis::horizontal);
    // A row of n buttons has n - 1 gaps, hence the one spacing added first. With room for 624, a
    // spacing of 24 and three buttons, each gets 648 / 3 - 24 = 192. Counting at least one child
    // avoids a division by zero.
    return (room + spacing) / static_cast<float>(std::max<std::size_t>(children().size(), 1)) - spacing;
}

bool ButtonRow::mustStack() const {
    return std::ranges::any_of(children(), [this](const RectTransform* button) {
        const LayoutSizes width = layoutSizesOf(button->object(), Axis::horizontal);
        return width.minimum + (width.preferred - width.minimum) * smallestTextShare > sharedWidth();
    });
}

void ButtonRow::calculateInput(Axis axis) {
    if (axis == Axis::horizontal) {
        collectChildren();
        return setTotals(axis, {0, 0, 1});
    }
    // Side by side the tallest button counts; stacked, two of 80 with a spacing of 24 make 184. No
    // spacing goes before the first.
    float height = 0;
    for (const RectTransform* const button : children())
        height = isStacked && height > 0 ? height + spacing + heightOf(*button) : std::max(height, heightOf(*button));
    height += padding().along(axis);
    setTotals(axis, {height, height, 0});
}

void ButtonRow::setLayout(Axis axis) {
    const bool isAcross = axis == Axis::horizontal;
    if (isAcross) isStacked = stacked || mustStack();
    const float width = isStacked ? rectTransform().rect().width - padding().along(axis) : sharedWidth();
    float position = padding().start(axis);
    for (RectTransform* const button : children()) {
        const float size = isAcross ? width : heightOf(*button);
        placeChild(*button, axis, position, size);
        // Moves on only along the axis on which the buttons follow one another.
        if (isAcross != isStacked) position += size + spacing;
    }
}
