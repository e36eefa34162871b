/*
 * Draws one ball from a few layered shapes: show() paints it solid or striped with its number, and
 * showPotted() turns the same shapes into an empty place. Each sets the body and switches the
 * stripe and the mark, so either can follow the other.
 */
#include "game/table/modes/BallPip.h"

#include "engine/canvas/RoundedRect.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Theme.h"
#include "engine/types/TypeDescription.h"
#include "game/table/rules/RuzuDuzuGameLogic.h"

void BallPip::describe(TypeDescription<BallPip>& type) {
    type.name("BallPip")
        .base<Component>()
        .field("body", &BallPip::body)
        .field("stripe", &BallPip::stripe)
        .field("mark", &BallPip::mark)
        .field("number", &BallPip::number);
}

void BallPip::show(int ballId, Color color) {
    // A striped ball has a white body and its color on the stripe alone. A solid one has the color
    // on the body, and its stripe is switched off.
    const bool isStriped = RuzuDuzuGameLogic::isStripesBall(ballId);
    body->setColor(isStriped ? Color::white() : color);
    stripe->setColor(color);
    stripe->object().setActive(isStriped);
    mark->object().setActive(true);
    number->setText(std::to_string(ballId));
}

void BallPip::showPotted() {
    // Black stands in when "well" gives no color.
    body->setColor(parseColor("well").value_or(Color::black()));
    stripe->object().setActive(false);
    mark->object().setActive(false);
}
