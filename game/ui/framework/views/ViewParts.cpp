/*
 * Setters that let an empty reference pass; showOrHide tests the text before moving it, since a
 * moved-from string has no reliable content.
 */
#include "game/ui/framework/views/ViewParts.h"

#include "engine/canvas/Text.h"

void setActive(const Ref<Object>& part, bool active) {
    if (part) part->setActive(active);
}

void setText(const Ref<Text>& label, std::string text) {
    if (label) label->setText(std::move(text));
}

void showOrHide(const Ref<Text>& label, std::string text) {
    setActive(label, !text.empty());
    setText(label, std::move(text));
}
