/*
 * Lets a screen come and go by one animator flag and announces it through the event hub. A show or
 * hide first updates the base view, then publishes, then raises the screen's own event and sets
 * the flag last. Its end isn't read from the animator: a coroutine resolves the promise after a
 * fixed time, or for a hide once the visibility manager is no longer visible. Screens share one
 * publisher for each kind of event, and closing is left to the layer.
 */
#include "game/ui/framework/views/UIScreen.h"

#include "engine/motion/Animator.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/errors/Rejected.h"
#include "game/ui/framework/views/UILayer.h"
#include "game/ui/toolkit/VisibilityManager.h"

namespace {

constexpr float transitionSeconds = 0.5f, longestHideSeconds = 2;
constexpr const char* showFlag = "on";

// Publishes one kind of event for all screens.
template<class E>
class ScreenPublisher : public Owner, public EventHubPublisher<E> {
public:
    static void publish(E event) {
        EventHub* const hub = EventHub::instance();
        if (!hub) return;
        std::shared_ptr<ScreenPublisher>& self = *current;
        // A publisher belongs to the hub it was registered with, so a new hub gets a new one.
        // Without a hub the event is dropped.
        if (!self || self->hub != hub) {
            self = makeOwner<ScreenPublisher>();
            self->hub = hub;
            self->channel = hub->registerPublisher<E>(*self);
        }
        self->channel->publishEvent(std::move(event));
    }
    static void reset() { current->reset(); }

    std::vector<E> generateInitialStateEvents(const E*) override { return {}; }

private:
    static inline PerRun<std::shared_ptr<ScreenPublisher>> current;
    Ref<EventHub> hub;
    std::shared_ptr<EventHubChannel<E>> channel;
};

// Takes its arguments by value, because it outlives the call that starts it. If the view is
// destroyed during the wait, the promise still resolves, with an empty Ref.
Task<> resolveAfter(Wait wait, ViewPromise promise, Ref<UIView> view) {
    co_await wait;
    promise.resolve(view);
}

Wait untilInvisible(Ref<VisibilityManager> visibility) {
    const double latest = gameClock().unscaledTime() + longestHideSeconds;
    // Unscaled time keeps this going while the game's is stopped. A hide begun at 10.0 ends soon
    // after 12.0 even if something stays visible.
    return until([=] { return !visibility || !visibility->IsVisible() || gameClock().unscaledTime() > latest; });
}

}  // namespace

void UIScreen::describe(TypeDescription<UIScreen>& type) {
    type.name("UIScreen")
        .base<UIView>()
        .field("ignoreBackButton", &UIScreen::ignoreBackButton)
        .field("animator", &UIScreen::namedAnimator)
        .field("visibilityManager", &UIScreen::visibilityManager)
        .field("onSHOW", &UIScreen::onSHOW)
        .field("onHIDE", &UIScreen::onHIDE)
        .operation("dismiss", &UIScreen::dismiss);
}

Animator* UIScreen::animator() const {
    if (namedAnimator) return namedAnimator.get();
    Animator* const own = getComponent<Animator>();
    // An animator without the flag is ignored here, while one named by the template is taken as it
    // is.
    return own && own->hasParameter(showFlag) ? own : nullptr;
}

void UIScreen::setShowFlag(bool on) {
    Animator* const moving = animator();
    if (!moving) return;
    moving->setEnabled(true);
    moving->setBool(showFlag, on);
}

void UIScreen::beginShow() {
    UIView::beginShow();
    ScreenPublisher<ScreenBeginShowEvent>::publish({{}, this});
}

void UIScreen::startShowing() {
    beginShow();
    onSHOW.raise();
    setShowFlag(true);
}

void UIScreen::show() {
    if (!isShowing) startShowing();
}

void UIScreen::show(ViewPromise showPromise) {
    // A second call neither publishes nor restarts; its promise may resolve before the first show
    // is over.
    if (isShowing) return void(showPromise.resolve(this));
    startShowing();
    resolveAfter(seconds(transitionSeconds, TimeKind::unscaled), showPromise, this).forget();
}

void UIScreen::beginHide() {
    UIView::beginHide();
    ScreenPublisher<ScreenBeginHideEvent>::publish({{}, this});
}

void UIScreen::startHiding() {
    beginHide();
    onHIDE.raise();
    setShowFlag(false);
}

void UIScreen::hide() {
    if (isShowing) startHiding();
}

void UIScreen::hide(ViewPromise hidePromise) {
    if (!isShowing) return void(hidePromise.resolve(this));
    startHiding();
    if (!visibilityManager) visibilityManager = getComponent<VisibilityManager>();
    const Wait gone =
        visibilityManager ? untilInvisible(visibilityManager) : seconds(transitionSeconds, TimeKind::unscaled);
    resolveAfter(gone, hidePromise, this).forget();
}

void UIScreen::setScreenTitle(std::string title) {
    ScreenPublisher<ScreenSetTitleEvent>::publish({{}, std::move(title)});
}

Promise<> UIScreen::onBackButton() {
    // While the screen loads or leaves, the key counts as dealt with, so the layer isn't asked to
    // act.
    if (loadState() != LoadState::DONE_LOADING) return Promise<>::resolved();
    return rejectedWith<void, NonFatalException>("Back button not implemented");
}

void UIScreen::dismiss() {
    if (loadState() == LoadState::DONE_LOADING && layer) layer->unloadAndHideView(this).done();
}

void UIScreen::dismissWith(Box answer) {
    // Checked here as well as in dismiss, so that a screen already unloading keeps the answer it
    // has.
    if (loadState() != LoadState::DONE_LOADING) return;
    setAnswer(std::move(answer));
    dismiss();
}

void UIScreen::aboutToReload() {
    ScreenPublisher<ScreenBeginShowEvent>::reset();
    ScreenPublisher<ScreenBeginHideEvent>::reset();
    ScreenPublisher<ScreenSetTitleEvent>::reset();
}
