// For the parts of a view that its template may leave out: where the reference is empty, nothing happens.
#pragma once
#include <string>

#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

class Text;

void setActive(const Ref<Object>& part, bool active);
template<std::derived_from<Component> T>
void setActive(const Ref<T>& part, bool active) {
    if (part) part->object().setActive(active);
}

void setText(const Ref<Text>& label, std::string text);
// An empty text switches the label off, so that its gap closes.
void showOrHide(const Ref<Text>& label, std::string text);
