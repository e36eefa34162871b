// How a layer loads and shows its views. After every wait and every hook the view, or the layer, may be gone.
#include "engine/base/Log.h"
#include "game/core/errors/NonFatalException.h"
#include "game/ui/framework/views/UILayer.h"

using enum UIView::LoadState;

// ---- loading ----

ViewPromise UILayer::addView(const std::string& path, Box data, bool reverseAnimation) {
    UIView* const view = createViewFromPath(path, data);
    return loadView(view, std::move(data), reverseAnimation);
}

ViewPromise UILayer::addView(UIView* view, Box viewData, bool reverseAnimation) {
    if (view) {
        if (view->object().parent() != &object()) view->object().setParent(&object(), false);
        view->layer = this;
    }
    return loadView(view, std::move(viewData), reverseAnimation);
}

ViewPromise UILayer::loadView(UIView* view, Box data, bool reverseAnimation) {
    return requestLoad(view, {.data = std::move(data), .isWayBack = reverseAnimation});
}

// Only a cached view can load twice; for any other a new one comes.
Promise<> UILayer::reloadCurrentView() {
    const Ref<UIView> view = getCurrentView();
    if (!view || view->loadState() != DONE_LOADING) return Promise<>::resolved();
    if (view->cache) return view->reload(view->given);
    removeLastViewFromHistory();
    return all(addView(view->path, view->given));
}

// A view that is LOADING or DONE_LOADING is answered at once, so the caller may receive one that
// hasn't finished. Otherwise the request joins a load that hasn't begun yet, or starts one.
ViewPromise UILayer::requestLoad(UIView* view, LoadRequest request) {
    if (!view)
        return ViewPromise::rejected(std::make_exception_ptr(Exception("Can't load null view")))
            .withName("NullViewPromise");
    if (view->loadState() == LOADING || view->loadState() == DONE_LOADING)
        return ViewPromise::resolved(view).withName(view->object().name + "AlreadyLoadedPromise");
    if (view->path.empty()) view->path = view->object().name;

    // Two requests for one template before the first has begun share its load: the second view
    // made for it is destroyed, unless it is a tenant or the cached view, and both callers get the
    // same outcome.
    if (const TenantPointer first = startingLoadOf(*view)) {
        if (first->view != view && !findTenant(view) && getCachedView(view->path) != view) destroy(&view->object());
        return first->load->outcome;
    }
    const Ref<UIView> wanted = view;
    // completeUnload may destroy the view, which empties `wanted`; the bare pointer must not be
    // used again before that check.
    if (view->cache && view->loadState() == UNLOADING) completeUnload(view);  // it was just leaving
    if (!wanted)
        return ViewPromise::rejected(
            std::make_exception_ptr(NonFatalException("Cancelling load, view has been destroyed")));

    const TenantPointer tenant = tenantOf(*view);
    // The step is the identity of this attempt. runLoad compares it with tenant->load after its
    // waits, so replacing or clearing that field is enough to stop an older run.
    const auto step = tenant->load = std::make_shared<Step>(*this);
    step->hook.withName(object().name + "LoadPromise");
    currentView = view;
    runLoad(tenant, step, std::move(request)).forget();
    return step->outcome;
}

// The load that a second request for this view, or for its template, is answered by.
UILayer::TenantPointer UILayer::startingLoadOf(const UIView& view) const {
    for (const TenantPointer& tenant : tenants) {
        if (!tenant->view || !tenant->load || tenant->load->hasBegun) continue;
        if (tenant->view == &view || (!view.allowMultiple && tenant->view->path == view.path)) return tenant;
    }
    return nullptr;
}

bool UILayer::isInitializingView(const UIView* view) const {
    return view && !view->allowMultiple && startingLoadOf(*view);
}

UIView* UILayer::viewToReplace(const UIView& view) const {
    UIView* last = nullptr;
    for (const Ref<UIView>& other : views())
        if (other != &view && other->loadState() == DONE_LOADING) last = other.get();
    return last;
}

Task<> UILayer::runLoad(TenantPointer tenant, std::shared_ptr<Step> step, LoadRequest request) {
    const std::string path = tenant->view->path;
    // Call it anew after a wait or a hook instead of keeping its result. A load taken over or
    // called off counts as cancelled, a destroyed view as a non-fatal failure.
    const auto livingView = [&]() -> UIView& {
        if (!isAlive() || tenant->load != step || step->isCalledOff) throw CancelledException();
        if (!isHere(tenant)) throw NonFatalException("Cancelling load, view has been destroyed");
        return *tenant->view;
    };
    try {
        // Where one view is allowed, the old one is unloaded before the new one loads, but stays
        // on the screen until retireAllBut. Where several are, the view is queued already while it
        // loads.
        if (allowMultipleViews)
            loadedViews.Enqueue(tenant->view);
        else if (UIView* const previous = viewToReplace(*tenant->view))
            co_await unloadView(previous);

        step->lock = lockFor(livingView(), "LOAD_VIEW_LOCK_", *step);
        livingView().object().setActive(true);
        // This frame keeps the load open for sharing: a second request made in it still finds
        // hasBegun false.
        co_await nextFrame();
        beginViewLoad(livingView(), *step, request);
        co_await step->hook;
        livingView().afterLoad();
        if (!isAlive()) co_return;
    } catch (...) {
        if (!isAlive() || tenant->load != step) co_return;
        const std::exception_ptr failure = std::current_exception();
        if (!isCancellation(failure)) logError("Can't open " + path + ": " + describeFailure(failure));
        step->lock.release();
        // Cleared before the recovery, which gives up as long as a tenant has a load and would
        // otherwise stop at this one.
        tenant->load.reset();
        step->isCalledOff ? retireReplacedViews() : recoverFromFailedLoad(tenant, request);
        step->outcome.reject(failure);
        co_return;
    }
    try {
        completeLoad(tenant, request);
    } catch (...) {
        // The view has loaded by now, so a throwing hook or listener is reported and the outcome
        // still resolves.
        reportFailure(FailureKind::callback, std::current_exception(), "opening " + path);
    }
    step->lock.release();
    step->outcome.resolve(tenant->view);
}

void UILayer::beginViewLoad(UIView& view, Step& step, const LoadRequest& request) {
    if (view.loadState() == UNLOADING || view.loadState() == LOADING || view.loadState() == DONE_LOADING)
        throw NonFatalException("Cancelling load, " + view.object().name + " is loaded or unloaded by somebody else");
    onViewBeginLoad.raise(view);
    step.hasBegun = true;
    // Without this a cached view could close with the answer of its last opening.
    view.answer = {};
    view.runLoad(step.hook, request.data, allowHistory && request.isWayBack ? savedStateOf(view.path) : Box());
}

void UILayer::completeLoad(const TenantPointer& tenant, const LoadRequest& request) {
    const std::shared_ptr<Step> step = std::exchange(tenant->load, nullptr);
    if (!isHere(tenant) || tenant->view->loadState() != DONE_LOADING)
        return retireAllBut(tenant->view.get());  // it closed itself

    UIView& view = *tenant->view;
    recordVisit(view, request.data);
    if (view.cache) keepInCache(view);
    // With several views allowed, runLoad has queued it before. Taking it out first keeps it from
    // standing there twice and orders the queue by finished load: from A, B, with A finishing
    // last, comes B, A.
    loadedViews.Remove(&view);
    loadedViews.Enqueue(&view);
    currentView = &view;

    // A close that was queued meanwhile is carried out now: the view is neither shown here nor
    // announced by onViewLoaded.
    if (tenant->queuedUnload) {
        retireAllBut(&view);
        runClose(tenant, true, false).forget();
        return;
    }
    if (view.autoShowHide || request.isWayBack) showView(&view).done();
    step->lock.release();
    if (isHere(tenant)) onViewLoaded.raise(view);
}

void UILayer::recoverFromFailedLoad(const TenantPointer& tenant, const LoadRequest& request) {
    const ObjectId failed = tenant->view.id();
    if (isHere(tenant)) completeUnload(tenant->view.get());
    const auto isComing = [](const TenantPointer& other) { return other->load != nullptr; };
    // Another load on its way will fill the layer, so nothing is brought back.
    if (!isAlive() || std::ranges::any_of(tenants, isComing)) return;

    const std::vector<Ref<UIView>> others = views();
    currentView = others.empty() ? nullptr : others.back();
    if (allowMultipleViews) return;
    if (currentView) {
        const TenantPointer replaced = tenantOf(*currentView);
        // Relies on the order of LoadState: PENDING_UNLOAD, UNLOADING and DONE_UNLOADING stand
        // behind DONE_LOADING. A view with a hide under way is left to go.
        if (currentView->loadState() > DONE_LOADING && !replaced->hide) reviveReplacedView(*currentView);
    } else if (!request.isFallback) {
        UIView* lastCached = nullptr;
        for (const auto& [path, view] : loadedViewByName)
            if (view && view.id() != failed) lastCached = view.get();
        // isFallback keeps this from going round: if C fails and the cached B is tried and fails
        // too, the search isn't repeated for A.
        if (lastCached) requestLoad(lastCached, {.isFallback = true}).done();
    }
}

// It has unloaded, but was never hidden.
void UILayer::reviveReplacedView(UIView& view) {
    const ViewPromise loaded;
    // Loads in place with the old data, past requestLoad, so it takes no lock and records no
    // visit.
    view.runLoad(loaded, view.given, {});
    loaded.done(view, [this, &view, tenant = tenantOf(view)] {
        view.afterLoad();
        if (!isHere(tenant)) return;
        // A queued close comes first. A view that is still showing needs no new show, just the
        // didShow it may have missed.
        if (tenant->queuedUnload)
            runClose(tenant, true, true).forget();
        else if (view.isShowing)
            completeShowView(&view);
        else if (view.autoShowHide && !tenant->hide)
            showView(&view).done();
    });
}

void UILayer::stopStartingLoad(Tenant& tenant) {
    if (!tenant.load || tenant.load->hasBegun || tenant.view->allowMultiple) return;
    // With the field empty, runLoad's next livingView throws and its catch returns quietly, so the
    // rejection below is the one that callers get.
    const std::shared_ptr<Step> step = std::exchange(tenant.load, nullptr);
    step->lock.release();
    leaveQueue(tenant.view.get());
    retireReplacedViews();
    step->outcome.reject(cancelledFailure());
}

// The view that was to take their place has been closed before it came.
void UILayer::retireReplacedViews() {
    if (allowMultipleViews) return;
    for (const Ref<UIView>& view : views())
        if (view && view->loadState() == UNLOADING) hideAndDestroyView(view.get()).done();
}

// ---- showing ----

ViewPromise UILayer::showCurrentView() {
    if (currentView) return showView(currentView.get());
    return ViewPromise::rejected(
        std::make_exception_ptr(NonFatalException(object().name + " doesn't have a currentView")));
}

ViewPromise UILayer::showView(UIView* view) {
    if (!view) return ViewPromise::resolved(nullptr);
    const TenantPointer tenant = tenantOf(*view);
    // Also resolves while a show is still running, without waiting for its end.
    if ((currentView == view && view->isShowing) || tenant->show) return ViewPromise::resolved(view);

    const auto step = tenant->show = std::make_shared<Step>(*this);
    retireAllBut(view);
    if (view->loadState() != UNLOADING) forgetHide(*tenant);
    if (isHere(tenant)) view->object().setActive(true);
    runShow(tenant, step).forget();
    return step->outcome;
}

Task<> UILayer::runShow(TenantPointer tenant, std::shared_ptr<Step> step) {
    // After a wait the view may be gone or unloading, or its show stopped or taken over. The rest
    // of the show is then skipped, yet its outcome resolves as long as the layer lives.
    const auto goesOn = [&] {
        return isHere(tenant) && tenant->show == step && tenant->view->loadState() != UNLOADING;
    };
    std::optional<std::exception_ptr> failure;
    try {
        co_await nextFrame();
        if (goesOn()) {
            UIView& view = *tenant->view;
            step->lock = lockFor(view, "SHOW_VIEW_LOCK_", *step);
            view.show(step->hook);
            onViewShow.raise(view);
            co_await step->hook;
        }
        step->lock.release();
        if (goesOn()) {
            tenant->show.reset();
            completeShowView(tenant->view.get());
        }
    } catch (...) {
        failure = std::current_exception();
    }
    step->lock.release();
    if (tenant->show == step) tenant->show.reset();
    if (isAlive()) failure ? step->outcome.reject(*failure) : step->outcome.resolve(tenant->view);
}

void UILayer::completeShowView(UIView* shownView) {
    if (!shownView || shownView->doneShowing()) return;
    shownView->didShow();
    onViewDidShow.raise(*shownView);
}

// Whoever waits for the show goes on as if it were over.
void UILayer::stopShow(Tenant& tenant) {
    // Emptying the field makes goesOn false, so runShow, woken by the resolved hook, skips
    // completeShowView and resolves its outcome.
    if (const std::shared_ptr<Step> step = std::exchange(tenant.show, nullptr)) {
        step->lock.release();
        step->hook.resolve(tenant.view);
    }
}

// This is where a replaced view leaves the screen.
void UILayer::retireAllBut(const UIView* view) {
    if (allowMultipleViews) return;
    // The Ref is checked at each turn, as hiding one view may destroy another. A null argument
    // spares none: completeLoad passes one when its view is gone.
    for (const Ref<UIView>& other : views())
        if (other && other != view) hideAndDestroyView(other.get()).done();
}
