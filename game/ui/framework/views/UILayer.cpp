// The layer's own life, its cache and its history. Opening stands in UILayerOpening.cpp, closing in UILayerClosing.cpp.
#include "game/ui/framework/views/UILayer.h"

#include "engine/base/Log.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/scene/SceneObjectExtensions.h"

using enum UIView::LoadState;

void UILayer::describe(TypeDescription<UILayer>& type) {
    type.name("UILayer")
        .base<Component>()
        .field("defaultViewPath", &UILayer::defaultViewPath)
        .field("defaultView", &UILayer::defaultView)
        .field("allowMultipleViews", &UILayer::allowMultipleViews)
        .field("allowHistory", &UILayer::allowHistory);
}

// Views that stand in the scene wait, switched off, until somebody loads them.
void UILayer::onWake() {
    for (UIView* const view : GetComponentsInDirectChildren<UIView>(object())) {
        // Left alone are views that belong to a layer or a parent view already, and those that are
        // switched off themselves.
        if (view->layer || view->parentView || !view->object().isActiveSelf()) continue;
        view->object().setActive(false);
        view->layer = this;
    }
}

void UILayer::onFirstFrame() {
    // With both defaults set both are requested, the path first.
    if (!defaultViewPath.empty()) addView(defaultViewPath).done();
    if (defaultView) addView(defaultView.get()).done();
}

// Frees whoever waits for a view that was destroyed behind the layer's back.
void UILayer::onFrame() {
    const auto isDead = [](const TenantPointer& tenant) { return !tenant->view; };
    // moveOut settles promises, and what runs then may change `tenants` or destroy the layer. So
    // the search starts afresh after each one, and the layer is asked whether it still lives.
    for (auto dead = std::ranges::find_if(tenants, isDead); dead != tenants.end() && isAlive();
         dead = std::ranges::find_if(tenants, isDead)) {
        // A copy of the pointer, because moveOut erases the entry that `dead` points to.
        const TenantPointer tenant = *dead;
        // A reference to a destroyed view equals null, so this takes the dead ones out of the
        // queue.
        leaveQueue(nullptr);
        moveOut(tenant, {});
    }
}

// ---- who is here ----

UILayer::TenantPointer UILayer::findTenant(const UIView* view) const {
    for (const TenantPointer& tenant : tenants)
        if (view && tenant->view.id() == view->id()) return tenant;
    return nullptr;
}

UILayer::TenantPointer UILayer::tenantOf(UIView& view) {
    // Makes a record when there is none, and with it a new closing promise for the view. Use
    // findTenant where asking must not change anything.
    if (TenantPointer known = findTenant(&view)) return known;
    view.closing = Promise<Box>(*this);
    return tenants.emplace_back(std::make_shared<Tenant>(Tenant{.view = &view, .closed = view.closing}));
}

bool UILayer::isHere(const TenantPointer& tenant) const {
    // For use after a wait, in which the layer or view may have been destroyed or the view closed.
    return isAlive() && tenant->view && std::ranges::count(tenants, tenant);
}

// Ends all that is still under way for the view.
void UILayer::moveOut(const TenantPointer& tenant, Box answer) {
    // Goes first, so that isHere is already false for whatever wakes up when the promises below
    // are settled.
    std::erase(tenants, tenant);
    stopShow(*tenant);
    forgetHide(*tenant);
    if (const auto load = tenant->load) {
        load->lock.release();
        load->hook.resolve(nullptr);  // the load goes on, and finds its view gone
    }
    if (tenant->queuedUnload) tenant->queuedUnload->resolve(tenant->view);
    tenant->closed.resolve(std::move(answer));
}

void UILayer::leaveQueue(UIView* view) {
    while (loadedViews.Remove(view)) {
    }
    // With A, B and C loaded and C current, C's leaving makes B current. A layer for one view
    // keeps its `currentView` here; runClose clears it after an unload.
    if (currentView == view && allowMultipleViews && loadedViews.Count() > 0) currentView = loadedViews.PeekLast();
}

InputLock UILayer::lockFor(const UIView& view, std::string_view prefix, const Step& step) {
    if (!view.lockOnLoad) return {};
    // The hook's id gives each step a lock of its own: hiding Shop on the layer Popups with id 17
    // locks HIDE_VIEW_LOCK_Popups_Shop17.
    const std::string key = object().name + "_" + view.object().name + std::to_string(step.hook.id());
    return {*this, std::string(prefix) + key, LockVisual::none};
}

UIView* UILayer::getCurrentView(bool includeUnloadedView) const {
    // Rests on the order of LoadState: whatever comes after DONE_LOADING counts as on its way out.
    return currentView && (includeUnloadedView || currentView->loadState() <= DONE_LOADING) ? currentView.get()
                                                                                            : nullptr;
}

std::vector<Ref<UIView>> UILayer::views() const {
    // A copy, so callers can close views while they walk through it. Destroyed views can stay in
    // the queue until onFrame clears them, hence the erase.
    std::vector<Ref<UIView>> living(loadedViews.begin(), loadedViews.end());
    std::erase(living, Ref<UIView>());
    return living;
}

bool UILayer::isBusy() const {
    return std::ranges::any_of(tenants, [](const TenantPointer& tenant) {
        // A finished hide stays on record, so only a pending one counts.
        return tenant->load || tenant->show || (tenant->hide && tenant->hide->outcome.isPending());
    });
}

// ---- making views, and the cache ----

const Object& UILayer::templateAt(const std::string& path) {
    if (const auto* const assets = getComponentInParent<TemplateAssets>())
        if (const Object* const inScene = assets->getTemplateByName(path)) return *inScene;

    constexpr std::size_t templatesKept = 3;
    const auto source = resources().load<Template>(path);
    if (!source) throw Exception("there is no such template");
    // Moves a template that is used again to the end, so the one unused for longest goes first: A,
    // B, C becomes A, C, B after B, and D then pushes out A. The list also keeps the returned
    // root's template alive.
    std::erase(recentTemplates, source);
    recentTemplates.push_back(source);
    if (recentTemplates.size() > templatesKept) recentTemplates.erase(recentTemplates.begin());
    return source->root();
}

UIView* UILayer::createViewFromPath(const std::string& path, const Box& data) {
    if (UIView* const cached = data ? nullptr : getCachedView(path)) {
        // The view may have lost its `cache` flag since it was stored. Its entry is dropped then,
        // and a new view is made.
        if (cached->cache) return cached;
        loadedViewByName.erase(path);
    }
    try {
        const Object& source = templateAt(path);
        if (!source.getComponent<UIView>()) throw Exception("its first object has no view");
        UIView* const view = instantiate(source, &object())->getComponent<UIView>();
        view->path = path;
        view->layer = this;
        return view;
    } catch (const Exception& failure) {
        logError("Can't open " + path + ": " + failure.message());
        return nullptr;
    }
}

void UILayer::cacheView(const std::string& viewPath) {
    if (getCachedView(viewPath)) return;
    if (UIView* const view = createViewFromPath(viewPath)) loadedViewByName.set(viewPath, view);
}

UIView* UILayer::getCachedView(const std::string& key) const {
    const Ref<UIView>* const found = loadedViewByName.find(key);
    // Null both for an unknown path and for a view that has been destroyed since.
    return found ? found->get() : nullptr;
}

// A load with data makes a second view of the same path. Nobody would find the first one again.
void UILayer::keepInCache(UIView& view) {
    if (UIView* const older = getCachedView(view.path); older && older != &view) {
        // An older view that is still in use can't go yet; without the flag, completeUnload
        // destroys it when it closes. One that nobody uses goes at once.
        older->cache = false;
        if (!findTenant(older)) destroy(&older->object());
    }
    loadedViewByName.set(view.path, &view);
}

void UILayer::destroyCachedView(const std::string& viewPath) {
    const Ref<UIView> view = getCachedView(viewPath);
    if (!view) return;
    loadedViewByName.erase(viewPath);
    // With the flag off, completeUnload destroys the view instead of keeping it.
    view->cache = false;
    unloadAllViews().done();
    completeUnload(view.get());
}

// ---- history ----

void UILayer::recordVisit(const UIView& view, const Box& data) {
    history.push_back(
        {.path = view.path, .data = allowHistory ? data : Box(), .view = view.id(), .number = ++visitCount});
}

void UILayer::saveStateOf(UIView& view) {
    const Box state = view.saveState();
    // Searched from the newest visit back and by the view's id, since several visits can share a
    // path.
    const auto visit = std::ranges::find(history.rbegin(), history.rend(), view.id(), &Visit::view);
    if (visit != history.rend()) visit->savedState = state;
}

// The last visit is the one that is being left.
Box UILayer::savedStateOf(const std::string& path) const {
    if (history.empty()) return {};
    // With visits A, B, A the search starts at B and finds the first A. Stepping past the last
    // visit needs a history that isn't empty.
    const auto visit = std::ranges::find(history.rbegin() + 1, history.rend(), path, &Visit::path);
    return visit == history.rend() ? Box() : visit->savedState;
}

ViewPromise UILayer::goBack(Box customLoadData) {
    if (!allowHistory || history.size() < 2)
        return ViewPromise::rejected(std::make_exception_ptr(NonFatalException("No more views in history")));
    // Copied, and later matched by number, because the history can change while the load runs.
    const Visit target = history.end()[-2];
    const int left = history.back().number;
    return addView(target.path, customLoadData ? customLoadData : target.data, true)
        .then(*this, [this, returnedTo = target.number, left](Ref<UIView> view) {
            // a cached view that is on display already isn't loaded again, and so hasn't been noted anew
            const bool isNotedAnew = !history.empty() && history.back().number != left;
            // From A1, B2, C3 the way back to B adds B4. Dropping 2 and 3 leaves A1, B4, so the
            // next way back leads to A.
            std::erase_if(history, [&](const Visit& visit) {
                return visit.number == returnedTo || (isNotedAnew && visit.number == left);
            });
            return view;
        });
}

void UILayer::setHistory(const std::vector<std::string>& newHistory) {
    history.clear();
    for (const std::string& path : newHistory) history.push_back({.path = path, .number = ++visitCount});
    // The last path has to be that of the present view: this visit alone gets an id, by which
    // saveStateOf finds it when the view leaves.
    if (!history.empty()) history.back().view = currentView.id();
}

void UILayer::removeLastViewFromHistory() {
    if (allowHistory && !history.empty()) history.pop_back();
}

std::optional<std::string> UILayer::getLastViewInHistory() const {
    return history.empty() ? std::nullopt : std::optional(history.back().path);
}

std::optional<std::string> UILayer::getPreviousViewInHistory() const {
    return history.size() < 2 ? std::nullopt : std::optional(history.end()[-2].path);
}

void TemplateAssets::describe(TypeDescription<TemplateAssets>& type) { type.name("TemplateAssets").base<Component>(); }

Object* TemplateAssets::getTemplateByName(const std::string& name) const {
    const Ref<Object>* const found = templateByName.find(name);
    // Null also when the object has been destroyed; templateAt then loads the template by its
    // path.
    return found ? found->get() : nullptr;
}
