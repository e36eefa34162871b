/*
 * Shows the chosen option in a caption and opens a list of all options on a click. The open list
 * exists only as a child of a blocker object that covers the root canvas, so the blocker's
 * existence tells whether it is open and destroying it closes everything. show builds the blocker,
 * copies the template, has fill make the rows and then places the list; a row's toggle closes the
 * list and sets the value.
 */
#include "engine/canvas/Dropdown.h"

#include <algorithm>

#include "engine/base/PerRun.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/Theme.h"
#include "engine/canvas/Toggle.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"

// Not reset on closing; opened checks that the dropdown still exists and is open.
static PerRun<Ref<Dropdown>> lastOpened;

void Dropdown::describe(TypeDescription<Dropdown>& type) {
    type.name("Dropdown")
        .base<Selectable>()
        .field("captionText", &Dropdown::captionText)
        .field("listTemplate", &Dropdown::listTemplate)
        .field("options", &Dropdown::names)
        .field("value", &Dropdown::chosen)
        .field("onValueChanged", &Dropdown::onValueChanged)
        .operation("setValue", &Dropdown::setValue);
}

void Dropdown::setOptions(std::vector<std::string> options) {
    // The rows of an open list carry the old names and indices, so it closes before they are
    // replaced.
    hide();
    names = std::move(options);
    setValueWithoutNotify(chosen);
}

void Dropdown::addOption(std::string option) {
    names.push_back(std::move(option));
    setValueWithoutNotify(chosen);
}

void Dropdown::setValueWithoutNotify(int index) {
    // The order of the two limits matters for an empty list: the upper one is -1 there, and 0
    // wins. With three options, 7 becomes 2.
    chosen = std::max(0, std::min(index, static_cast<int>(names.size()) - 1));
    if (captionText) captionText->setText(names.empty() ? std::string() : names[chosen]);
}

void Dropdown::setValue(int index) {
    // Compares after clamping, so an index beyond the end raises nothing when the last option is
    // already chosen.
    const int before = chosen;
    setValueWithoutNotify(index);
    if (chosen != before) onValueChanged.raise(chosen);
}

void Dropdown::onEnabled() {
    Selectable::onEnabled();
    setValueWithoutNotify(chosen);
}

void Dropdown::onDisabled() {
    Selectable::onDisabled();
    hide();
}

void Dropdown::onPointerClick(PointerEvent& event) {
    if (event.button == PointerButton::Left && isInteractable()) show();
}

Dropdown* Dropdown::opened() { return *lastOpened && (*lastOpened)->isOpen() ? lastOpened->get() : nullptr; }

void Dropdown::hide() { destroy(blocker.get()); }

void Dropdown::show() {
    auto* const canvas = getComponentInParent<Canvas>();
    // Without options there is nothing to show, and fill and placeBeside need a template and a
    // canvas.
    if (isOpen() || !listTemplate || !canvas || names.empty()) return;
    *lastOpened = this;
    blocker = createObject("DropdownBlocker", &canvas->rootCanvas().object());
    blocker->layer = object().layer;
    RectTransform& screen = blocker->addComponent<RectTransform>();
    for (const Axis axis : {Axis::horizontal, Axis::vertical}) stretch(screen, axis);
    blocker->addComponent<Canvas>().order = 500;
    blocker->addComponent<TouchSurface>();
    // A click on the blocker itself, beside the list, closes it.
    blocker->addComponent<Button>().onClick.add(*this, [this] { hide(); });
    auto& group = blocker->addComponent<CanvasGroup>();
    group.alpha = 0;
    tween(group, &CanvasGroup::alpha, 1, theme().quick);

    RectTransform& list = *instantiate(*listTemplate, blocker.get());
    list.object().setActive(true);
    list.setAnchor(Anchor::center);
    // The list is a child of the blocker, so the control's width is converted to the root canvas's
    // coordinates first.
    list.setSizeDelta({rectIn(rectOf(*this), canvas->rootCanvas().rectTransform()).width, listTemplate->rect().height});
    // Has to come before placeBeside, as it may shorten the list and the placing depends on the
    // final height.
    fill(list);
    placeBeside(list, canvas->rootCanvas().rectTransform());
}

void Dropdown::fill(RectTransform& list) {
    ScrollView& view = *Ref(list.getComponentInChildren<ScrollView>());
    Object& content = view.content->object();
    // The template's own row serves as the model for the copies and is destroyed once they are
    // made.
    Object& model = *content.child(0);
    const float height = rectOf(*model.getComponent<Toggle>()).rect().height;
    for (int i = 0; i < std::ssize(names); ++i) {
        Object& row = *instantiate(model, &content);
        rectOf(row)->setInsetAndSize(Edge::top, height * static_cast<float>(i), height);
        row.getComponentInChildren<Text>()->setText(names[i]);
        auto& toggle = *row.getComponent<Toggle>();
        // Set before the handler is added and without an event, so marking the chosen row does not
        // count as a choice.
        toggle.setIsOnWithoutNotify(i == chosen);
        // Ignores the toggle's new value: whichever way it was turned, its row is the choice. The
        // list closes first, so handlers of the dropdown's event find it closed.
        toggle.onValueChanged.add(*this, [this, i](bool) {
            hide();
            setValue(i);
        });
    }
    destroy(&model);
    view.content->setSize(Axis::vertical, height * static_cast<float>(names.size()));
    const float spare = view.view().rect().height - view.content->rect().height;
    // Takes off what the rows leave free: four rows of 50 in a view of 300 make the list 100
    // lower.
    if (spare > 0) list.setSize(Axis::vertical, list.rect().height - spare);
    // Brings the chosen row to the middle of the view: row 10 of height 50 in a view of 300 gives
    // 525 - 150 = 375, kept within the scrolling range.
    const float centred = height * (static_cast<float>(chosen) + 0.5f) - view.view().rect().height / 2;
    view.setScrolled({0, std::clamp(centred, 0.f, view.range().y)});
}

// Below the control, or above it where there is more room.
void Dropdown::placeBeside(RectTransform& list, const RectTransform& screen) const {
    constexpr float gap = 8;
    const Rect own = rectIn(rectOf(*this), screen), room = screen.rect();
    const float height = list.rect().height, below = own.y - room.y, above = room.max().y - own.max().y;
    // Goes below if the list fits there or there is at least as much room as above. With the
    // control's lower edge at 300 and a list of 200, the middle comes to 300 - 8 - 100 = 192.
    const float middle =
        below >= height + gap || below >= above ? own.y - gap - height / 2 : own.max().y + gap + height / 2;
    // Keeps the list on the screen. For one higher than the screen the outer limit wins, and its
    // lower edge stays at the bottom.
    const float kept = std::max(std::min(middle, room.max().y - height / 2), room.y + height / 2);
    // The list is anchored to the centre, so its position counts from there.
    list.setAnchoredPosition(Vec2{own.center().x, kept} - room.center());
}
