/*
 * Gives list rows, cards and priced buttons what their plain parts lack: a separating line, a
 * shared colour, a fill level that is passed on, a minimum height and a delay before a price can
 * be tapped. The line and the delay both compare what is there now with what they last saw. For
 * the delay this happens each frame and once more at the touch itself.
 */
#include "game/ui/kit/WidgetParts.h"

#include <algorithm>

#include "engine/async/Clock.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/EventSystem.h"
#include "engine/canvas/Figures.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/RoundedRect.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/toolkit/TavButton.h"

void Divider::describe(TypeDescription<Divider>& type) { type.name("Divider").base<Graphic>(); }

// Inactive siblings don't count: with A hidden, B is the first of A, B, C and has no line. Once A
// is shown, the answer for B differs from `wasFirst`, which makes its mesh outdated.
bool Divider::isFirst() const {
    const Object* const list = object().parent();
    for (int i = 0; list && i < list->childCount(); ++i)
        if (list->child(i)->isActiveSelf()) return list->child(i) == &object();
    return true;
}

void Divider::buildMesh(UiMesh& mesh) {
    // The second value is just over one pixel: at 0.4 pixels per unit it gives 2.525 units, while
    // at 1 the minimum of 2 units wins.
    const float thickness = std::max(2.f, 1.01f / pixelsPerUnit());  // thinner, small windows lose some of the lines
    wasFirst = isFirst();
    const Rect row = rect();
    if (!wasFirst)
        mesh.addQuad({row.x, row.max().y - thickness, row.width, thickness}, {}, toColor32(shownColor()),
                     uiKind::plain);
}

void RarityColor::describe(TypeDescription<RarityColor>& type) {
    type.name("RarityColor")
        .base<Component>()
        .property("rarity", &RarityColor::rarity, &RarityColor::setRarity)  // first: a copy has its colours already
        .field("box", &RarityColor::box)
        .field("halo", &RarityColor::halo)
        .field("label", &RarityColor::label)
        .operation("setRarity", &RarityColor::setRarity);
}

void RarityColor::setRarity(Color rarity) {
    color = rarity;
    if (label) label->setColor(rarity);
    if (halo) halo->setShadowColor(rarity);
    if (!box) return;
    box->setGlowColor(rarity);
    // The border goes 72% of the way from the box's lower colour to the rarity: a channel of 0.2
    // with a rarity of 1 becomes 0.776. It is worked out here only, so a later change of the box's
    // style needs another call.
    box->setBorderColor(lerp(box->boxStyle().lowerColor, rarity, 0.72f));
}

void FillImage::describe(TypeDescription<FillImage>& type) { type.name("FillImage").base<Image>(); }

void FillImage::onLate() {
    if (auto* const ring = getComponent<Ring>()) ring->setFillAmount(fillAmount());
    // The level is a share of the slider's own range: 0.25 on a slider from 0 to 200 sets 50.
    // Listeners aren't told, as nobody has dragged it.
    if (auto* const bar = getComponent<Slider>(); bar && bar->normalizedValue() != fillAmount())
        bar->setValueWithoutNotify(lerp(bar->minValue(), bar->maxValue(), fillAmount()));
}

void FillView::describe(TypeDescription<FillView>& type) { type.name("FillView").base<Component>(); }

LayoutSizes FillView::layoutSizes(Axis axis) const {
    // Only the height is bound to the parent, which must exist when the vertical axis is asked
    // for. The width, or a parent without a rect, yields -1.
    const RectTransform* const view = axis == Axis::vertical ? rectOf(*object().parent()) : nullptr;
    return {.minimum = view ? lengthOf(*view, axis) : -1};
}

// ---- PriceGuard ----

void PriceGuard::describe(TypeDescription<PriceGuard>& type) {
    type.name("PriceGuard")
        .base<Component>()
        .field("words", &PriceGuard::words, required)
        .field("moment", &PriceGuard::moment);
}

// The last click, if it was where the button lies now; also while something else covers it.
int PriceGuard::clickThrough() const {
    const EventSystem& events = eventSystem();
    if (!events.clickedAt) return 0;
    const auto& face = *getComponent<Graphic>();
    // The spot is tested against where the button is now, so a button that slides under the last
    // click gets its number too.
    const auto local = screenToLocal(*face.rectTransform(), *events.clickedAt, canvasCamera(object()));
    return local && face.isHit(*local) ? events.clicks : 0;
}

// The words on the button; none while it can't be pressed.
std::string PriceGuard::currentOffer() const {
    // One group that blocks no raycasts, here or on any parent, is enough to empty the offer. When
    // the button can be pressed again its words count as new, and the wait starts over.
    bool takesTaps = getComponent<Selectable>()->isInteractable();
    for (const Object* above = &object(); above && takesTaps; above = above->parent())
        eachRole<CanvasGroup>(*above, [&](const CanvasGroup& group) { takesTaps &= group.blocksRaycasts; });
    std::string all;
    if (takesTaps)
        for (const Ref<Text>& part : words) all += part->text();
    return all;
}

void PriceGuard::notice() {
    std::string now = currentOffer();
    const int click = clickThrough();
    // The wait restarts for other words or a higher click number: 7 after 7 changes nothing, 8
    // after 7 or 7 after 0 does.
    if (now != offer || click > latestClick) secondsStood = 0;
    offer = std::move(now);
    latestClick = click;
}

void PriceGuard::onFrame() {
    // A hang of 3 seconds adds only 0.1. The time is added before the check, so a change found in
    // this frame still sets it back to zero.
    secondsStood += std::min(gameClock().unscaledDeltaTime(), 0.1f);  // nobody has read it while the game hung
    notice();
}

bool PriceGuard::onTouched(PointerEvent& event) {
    // Looks again first, since the words may have changed after the last frame's check.
    notice();
    // A press that it can't take yet would count once it is free again and the finger is lifted.
    if (!getComponent<Selectable>()->isInteractable() || TavButton::isMultiTouchDisabled(event)) return true;
    // Any digit makes it a price. With a `moment` of 0.7, "Buy 4.99" is held back at 0.5 seconds
    // and let through at 0.8.
    const bool hasPrice = offer.find_first_of("0123456789") != std::string::npos;  // "Free" has none
    return hasPrice && secondsStood < moment;
}
