/*
 * Moves widgets by code. Spin and Breathe derive their pose from the unscaled clock on each frame
 * and keep no time of their own. Entrance and Emphasis start tweens on demand and first complete
 * those still running, so that each new motion starts from the resting pose. Fades and shifts go
 * through a CanvasGroup, which is added where it is lacking.
 */
#include "game/ui/kit/WidgetMotion.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Rects.h"
#include "engine/canvas/Theme.h"
#include "engine/math/Numbers.h"
#include "engine/types/TypeDescription.h"

static CanvasGroup& groupOf(Object& object) {
    CanvasGroup* const group = object.getComponent<CanvasGroup>();
    return group ? *group : object.addComponent<CanvasGroup>();
}

// From 0 to 1, again and again.
static float phaseOf(double perSecond) {
    // At 0.5 per second, 3.25 s give 1.625 and so a phase of 0.625.
    return static_cast<float>(std::fmod(gameClock().unscaledTime() * perSecond, 1));
}

void Spin::describe(TypeDescription<Spin>& type) {
    type.name("Spin").base<Component>().field("degreesPerSecond", &Spin::degreesPerSecond);
}

void Spin::onWake() {
    RectTransform& own = rectOf(*this);
    // Taken before the pivot changes, because the rectangle is measured from the pivot. The sum
    // holds while the object is neither turned nor scaled.
    const Vec2 middle = xy(own.localPosition()) + own.rect().center();
    own.setPivot({0.5f, 0.5f});  // one that holds on to a side has it there
    own.setLocalPosition(withZ(middle, own.localPosition().z));
}

// A slow one turns in steps that are too small to be seen: whatever moves is drawn anew.
void Spin::onFrame() {
    const Vec2 size = rectOf(*this).rect().size();
    // The rim is about pi times the longer side: for 100 units that is 315 steps of 1.14 degrees.
    // The lower limit of 1 keeps an empty rectangle from dividing by zero.
    const float step = 360 / std::max(std::ceil(pi * std::max(size.x, size.y)), 1.f);  // a unit at the rim
    const float angle = std::floor(360 * phaseOf(degreesPerSecond / 360) / step) * step;
    if (angle != std::exchange(shown, angle)) transform().setLocalEulerAngles({0, 0, -angle});
}

void Breathe::describe(TypeDescription<Breathe>& type) { type.name("Breathe").base<Component>(); }

void Breathe::onFrame() {
    constexpr float steps = 60;  // in two seconds: so slow a change needs no more
    // The alpha swings between 1 and 0.4 and changes at most 30 times a second.
    groupOf(object()).alpha = 0.7f + 0.3f * std::cos(2 * pi * std::floor(phaseOf(0.5) * steps) / steps);
}

// ---- Entrance ----

void Entrance::describe(TypeDescription<Entrance>& type) {
    type.name("Entrance")
        .base<Component>()
        .field("onPopped", &Entrance::onPopped)
        .operation("rise", &Entrance::rise)
        .operation("pop", &Entrance::pop)
        .operation("skip", &Entrance::skip);
}

std::vector<Object*> Entrance::activeChildren() const {
    std::vector<Object*> children;
    for (int i = 0; i < object().childCount(); ++i)
        if (Object* const child = object().child(i); child->isActiveSelf() && child->getComponent<RectTransform>())
            children.push_back(child);
    return children;
}

void Entrance::rise() {
    constexpr std::size_t most = 6;
    constexpr float apart = 0.04f, way = 24;
    // The alpha read below becomes the goal of the fade, so a half-finished earlier fade must
    // reach its end first.
    skip();
    for (Object* const child : activeChildren()) {
        // Children after the sixth are left as they are, in full view.
        if (running.size() == most) break;
        CanvasGroup& group = groupOf(*child);
        const auto show = [&group, alpha = group.alpha](float share) {
            group.alpha = alpha * share;
            group.shift.y = -way * (1 - share);
        };
        // Hides the child at once, since its tween may start later: the sixth waits 5 * 0.04 = 0.2
        // s.
        show(0);
        const float delay = apart * static_cast<float>(running.size());
        running.push_back(tweenFrom(group, 0.f, 1.f, theme().normal, show, {.delay = delay, .ease = Ease::OutCubic}));
    }
}

void Entrance::pop() {
    constexpr float apart = 0.15f;
    skip();
    for (Object* const child : activeChildren()) {
        Transform& place = child->transform();
        const auto show = [&place, size = place.localScale()](float share) { place.setLocalScale(size * share); };
        show(0);
        // Each child raises onPopped as its own tween starts. The tween runs on the child's
        // transform, so this component is named as an owner too.
        running.push_back(tweenFrom(place, 0.f, 1.f, theme().slow, show,
                                    {.delay = apart * static_cast<float>(running.size()),
                                     .ease = Ease::OutBack,
                                     .onStart = [this] { onPopped.raise(); },
                                     .alsoOwnedBy = this}));
    }
}

void Entrance::skip() {
    // The list is emptied before anything completes, so a handler that starts a new motion doesn't
    // change the list being walked.
    for (const Tween& tween : std::exchange(running, {})) tween.complete();
}

// ---- Emphasis ----

void Emphasis::describe(TypeDescription<Emphasis>& type) {
    type.name("Emphasis")
        .base<Component>()
        .field("onRefused", &Emphasis::onRefused)
        .operation("swell", &Emphasis::swell)
        .operation("refuse", &Emphasis::refuse);
}

void Emphasis::swell() {
    running.complete();
    const auto show = [this](float share) {
        // The sine is 0 at both ends, so the size starts and finishes at 1 and peaks at 1.15
        // halfway.
        transform().setLocalScale(Vec3::one() * (1 + 0.15f * std::sin(share * pi)));
    };
    running = tweenFrom(*this, 0.f, 1.f, theme().normal, show);
}

void Emphasis::refuse() {
    constexpr float way = 12, times = 3;
    running.complete();
    const auto show = [this](float share) {
        // Three full swings of 12 to either side. The end is set to exactly 0, because the sine of
        // a rounded multiple of pi would leave a tiny shift.
        groupOf(object()).shift.x = share < 1 ? way * std::sin(share * times * 2 * pi) : 0;
    };
    running = tweenFrom(*this, 0.f, 1.f, theme().normal, show, {.ease = Ease::Linear});
    onRefused.raise();
}
