// How a layer unloads, hides and destroys its views. A view whose hook throws is closed all the same.
#include "engine/base/Log.h"
#include "game/ui/framework/views/UILayer.h"

using enum UIView::LoadState;

// Rests on the order of LoadState, like getCurrentView.
static bool isLeaving(const UIView& view) { return view.loadState() >= UNLOADING; }

// ---- unloading ----

ViewPromise UILayer::unloadView(UIView* view) {
    const Ref<UIView> leaving = view;
    if (const TenantPointer tenant = findTenant(leaving.get())) {
        // Comes before the early returns, so that a view with nothing to unload still loses its
        // starting load and its show.
        stopStartingLoad(*tenant);
        stopShow(*tenant);
    }
    if (!leaving || view->loadState() == NONE || view->loadState() == DONE_UNLOADING)
        return ViewPromise::resolved(leaving);
    if (view->loadState() == UNLOADING)
        return ViewPromise::rejected(
            std::make_exception_ptr(Exception("View " + view->object().name + " already unloading")));
    if (view->loadState() == LOADING) {
        // Whoever asks during the load shares one promise. moveOut resolves it if the view is
        // closed before its turn comes.
        std::optional<ViewPromise>& queued = tenantOf(*view)->queuedUnload;
        return queued ? *queued : queued.emplace();
    }
    return runUnload(view).toPromise().withName(object().name + "UnloadPromise");
}

Task<Ref<UIView>> UILayer::runUnload(Ref<UIView> view) {
    // Set before the first wait. If the state is a different one after it, somebody else has taken
    // the view over and this unload ends without running the hook.
    view->setLoadState(PENDING_UNLOAD);
    if (UILayer* const nested = view->getComponentInChildren<UILayer>()) co_await nested->unloadAllViews();
    if (!isAlive() || !view || view->loadState() != PENDING_UNLOAD) co_return view;

    // Before the hook runs, while the view still has the state that is to be saved.
    if (allowHistory) saveStateOf(*view);
    const ViewPromise unloaded;
    UIView& leaving = *view;
    // Fetched before the hook, because completeUnload can reset the view's promise or destroy the
    // view.
    const Promise<Box> closed = leaving.closed();
    leaving.runUnload(unloaded);
    onViewBeginUnload.raise(leaving);
    // A view that is closed in the middle of its hook may never settle it; `closed` keeps this
    // task from waiting forever. A hook that is done already needs no wait.
    if (unloaded.state() != PromiseState::resolved) co_await whenAny(unloaded, closed);
    co_return view;
}

Promise<std::vector<Ref<UIView>>> UILayer::unloadAllViews(bool disableAutoHide) {
    const bool hasSeveral = allowMultipleViews && loadedViews.Count() > 0;
    std::vector<ViewPromise> unloads;
    for (const Ref<UIView>& view : hasSeveral ? views() : std::vector{currentView}) {
        if (!view) continue;
        if (hasSeveral && disableAutoHide) view->autoShowHide = false;
        // unloadView rejects a view that is unloading already, and that one rejection would fail
        // the whole group.
        unloads.push_back(view->loadState() == UNLOADING ? ViewPromise::resolved(view) : unloadView(view.get()));
    }
    return all(unloads);
}

void UILayer::completeUnload(UIView* view) {
    if (!view || !view->isAlive()) return;
    // Makes a record if there is none, so a view that was cached but never loaded can go this way
    // too.
    const TenantPointer tenant = tenantOf(*view);
    std::erase(tenants, tenant);
    // Read now, because moveOut forgets the hide.
    const bool isHidden = tenant->hide && !tenant->hide->outcome.isPending();
    if (tenant->hide) tenant->hide->lock.release();
    if (tenant->load) tenant->load->isCalledOff = true;
    // Taken out of the view, so that a cached one doesn't give the same answer again after its
    // next load.
    const Box answer = std::exchange(view->answer, {});
    try {
        view->afterUnload();
    } catch (...) {
        reportFailure(FailureKind::callback, std::current_exception(), "unloading " + view->path);
        // The override threw, so the base version is called to do its part of the unloading all
        // the same.
        view->UIView::afterUnload();
    }
    leaveQueue(view);
    if (view->cache)
        view->closing = {};
    else
        destroy(&view->object());
    // Concerns cached views, as the others have just been destroyed.
    if (view->isAlive() && isHidden) view->object().setActive(false);  // costs nothing until it is loaded again
    onViewUnloaded.raise(*view);
    // Comes last: whoever waits for the close gets the answer once the view has left the queue and
    // the event has been raised.
    moveOut(tenant, answer);
}

// ---- hiding ----

ViewPromise UILayer::hideCurrentView() {
    if (currentView) return hideView(currentView.get());
    return ViewPromise::rejected(std::make_exception_ptr(Exception("No view to hide")));
}

// The hide stays on record until the view is shown again or closed: asking again changes nothing.
ViewPromise UILayer::hideView(UIView* view) {
    if (!view || !view->isAlive()) return ViewPromise::resolved(nullptr);
    const TenantPointer tenant = tenantOf(*view);
    if (tenant->hide) return tenant->hide->outcome;
    // On record before runHide starts, so a second request gets the same outcome.
    const auto step = tenant->hide = std::make_shared<Step>(*this);
    step->outcome.withName(object().name + "HidePromise");
    step->lock = lockFor(*view, "HIDE_VIEW_LOCK_", *step);
    stopShow(*tenant);
    runHide(tenant, step).forget();
    return step->outcome;
}

Task<> UILayer::runHide(TenantPointer tenant, std::shared_ptr<Step> step) {
    // False once the view is closed, or once forgetHide has taken this step off the record. It is
    // asked again after the hook, so a hide that was overtaken never reaches didHide.
    const auto goesOn = [&] { return isHere(tenant) && tenant->hide == step; };
    std::optional<std::exception_ptr> failure;
    try {
        if (goesOn()) {
            UIView& view = *tenant->view;
            view.hide(step->hook);
            onViewHide.raise(view);
            co_await step->hook;
        }
        if (goesOn()) {
            UIView& view = *tenant->view;
            view.didHide();
            onViewDidHide.raise(view);
        }
    } catch (...) {
        failure = std::current_exception();
    }
    step->lock.release();
    // An overtaken hide resolves too; only a throw rejects.
    if (isAlive()) failure ? step->outcome.reject(*failure) : step->outcome.resolve(tenant->view);
}

void UILayer::forgetHide(Tenant& tenant) {
    // Off the record before the hook is resolved, so that the waiting runHide finds its step gone.
    if (const std::shared_ptr<Step> step = std::exchange(tenant.hide, nullptr)) {
        step->lock.release();
        step->hook.resolve(tenant.view);
    }
}

// ---- the whole way out ----

Task<> UILayer::runClose(TenantPointer tenant, bool unloads, bool hides) {
    std::optional<std::exception_ptr> failure;
    try {
        if (unloads) co_await unloadView(tenant->view.get());
        if (hides && isHere(tenant)) co_await hideView(tenant->view.get());
    } catch (...) {
        // Kept until the view is closed, then thrown on to the caller. A failed unload skips the
        // hide.
        failure = std::current_exception();
    }
    // Somebody else may have completed the close during the waits; doing it twice would make a new
    // record for the view.
    if (isHere(tenant)) {
        if (unloads && !allowMultipleViews && currentView == tenant->view) currentView = nullptr;
        completeUnload(tenant->view.get());
    }
    if (failure) throwFailure(*failure);
}

Promise<> UILayer::close(UIView* view, bool hides) {
    if (!view || !view->isAlive()) return Promise<>::resolved();
    const TenantPointer known = findTenant(view);
    const bool isAboutToLoad = known && known->load && !known->load->hasBegun;  // a cached one, for a second time
    // A cached view keeps its state from the last unload until its next load begins. By state
    // alone it would pass for closed, and the coming load would go on.
    if (isLeaving(*view) && !isAboutToLoad) return Promise<>::resolved();
    return runClose(tenantOf(*view), true, hides);
}

Promise<> UILayer::hideAndDestroyView(UIView* view) {
    if (!view || !view->isAlive()) return Promise<>::resolved();
    return runClose(tenantOf(*view), false, true);
}

Promise<> UILayer::unloadAndHideUIViews(const std::vector<Ref<UIView>>& uiViews) {
    std::vector<Promise<>> closes;
    // Null or destroyed views count as closed and don't hold up the others.
    for (const Ref<UIView>& view : uiViews) closes.push_back(unloadAndHideView(view.get()));
    return all(closes);
}

Promise<> UILayer::closeAll(bool hides) {
    // A layer with one view closes it even when it is cached.
    if (!allowMultipleViews || loadedViews.Count() == 0) return close(currentView.get(), hides);
    std::vector<Promise<>> closes;
    for (const Ref<UIView>& view : views())
        if (view && !view->cache) closes.push_back(close(view.get(), hides));
    return all(closes);
}
