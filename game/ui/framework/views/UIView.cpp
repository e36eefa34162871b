/*
 * Carries a view and the child views below it through load, show, hide and unload, with `state`
 * telling where it stands. runLoad and runUnload set the state, call the overridable hook and keep
 * its exceptions from leaving the promise unsettled. beginLoad hands its data down to the children
 * and resolves once they and the other dependencies are done; afterLoad is a separate step for
 * whoever waited, and unloading is split in the same way. What was tied to whileLoaded ends when
 * the unload begins.
 */
#include "game/ui/framework/views/UIView.h"

#include "engine/base/Cancellation.h"
#include "engine/base/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/ClassName.h"
#include "game/ui/framework/views/UILayer.h"

class UIView::LoadedLife : public Owner {
public:
    using Owner::endLife;
};

void UIView::describe(TypeDescription<UIView>& type) {
    type.name("UIView")
        .base<Component>()
        .field("autoShowHide", &UIView::autoShowHide)
        .field("cache", &UIView::cache)
        .field("lockOnLoad", &UIView::lockOnLoad)
        .field("doNotSetBlocksRaycasts", &UIView::doNotSetBlocksRaycasts)
        .field("allowMultiple", &UIView::allowMultiple)
        .operation("show", takingNothing(&UIView::show))
        .operation("hide", takingNothing(&UIView::hide));
}

void UIView::onWake() {
    if (const Object* const above = object().parent()) parentView = above->getComponentInParent<UIView>();
    canvasGroup = getComponent<CanvasGroup>();
    // Called by its class name so that no override runs: a screen would otherwise publish a hide
    // at waking. It uses canvasGroup, which must be set before.
    UIView::beginHide();
    onViewWake();
}

// ---- loading ----

void UIView::runLoad(ViewPromise loadPromise, Box data, Box restoreState) {
    state = LoadState::LOADING;
    // Kept before the hook runs, so an override can use loadData ahead of the base call.
    given = data;
    try {
        beginLoad(loadPromise, std::move(data), std::move(restoreState));
    } catch (...) {
        // If the promise doesn't take the failure, it is thrown on instead of getting lost.
        if (!loadPromise.reject(std::current_exception())) throw;
    }
}

void UIView::beginLoad(ViewPromise loadPromise, Box data, Box) {
    state = LoadState::LOADING;
    given = data;
    addLoadDependency(loadChildren(std::move(data), {}));
    // The list is emptied as the wait begins, so a promise added later isn't waited for.
    all(std::exchange(loadDependencies, {}))
        .done(
            *this, [this, loadPromise] { loadPromise.resolve(this); },
            [loadPromise](const std::exception_ptr& failure) { loadPromise.reject(failure); });
}

void UIView::addLoadDependency(Promise<> promise) {
    // A cached view in DONE_UNLOADING drops the promise too, until runLoad has set LOADING.
    if (state <= LoadState::LOADING) loadDependencies.push_back(std::move(promise));
}

bool UIView::isOwnChild(const UIView& view) const {
    // Takes direct children alone; a deeper view is loaded by its own parent. A view already
    // loading, or one of another layer, is left out.
    return view.parentView == this && view.state != LoadState::LOADING && (!view.layer || view.layer == layer);
}

Promise<> UIView::loadChildren(Box data, Box restoreState) {
    childViews.clear();
    for (UIView* const view : object().getComponentsInChildren<UIView>(true))
        if (isOwnChild(*view)) childViews.emplace_back(view);

    std::vector<Promise<>> loads;
    for (const Ref<UIView>& child : std::vector(childViews)) {
        if (!child) continue;
        const ViewPromise loaded = ViewPromise().withName(child->object().name);
        loads.push_back(all(loaded));
        child->object().setActive(true);
        child->state = LoadState::LOADING;
        loadChild(child, loaded, data, restoreState).forget();
    }
    return all(loads).withName(object().name + "ChildrenLoadPromise");
}

Task<> UIView::loadChild(Ref<UIView> child, ViewPromise loaded, Box data, Box restoreState) {
    co_await nextFrame(lifeToken());
    // A child destroyed or moved on during the frame still gets its promise resolved, or the
    // parent's load would hang.
    if (child && child->state == LoadState::LOADING)
        child->runLoad(loaded, std::move(data), std::move(restoreState));
    else
        loaded.resolve(child);
}

void UIView::afterLoad() {
    state = LoadState::DONE_LOADING;
    loadDependencies.clear();
    for (const Ref<UIView>& child : std::vector(childViews)) {
        if (child) child->afterLoad();
        if (child && child->autoShowHide) child->show();
    }
}

Promise<> UIView::reload(Box viewData) {
    const ViewPromise unloaded, loaded;
    runUnload(unloaded);
    const auto loadAgain = [this, loaded, viewData] {
        afterUnload();
        runLoad(loaded, viewData, {});
        return loaded;
    };
    // loadAgain returns `loaded`, so afterLoad waits for the second load. Neither show nor hide of
    // this view is called, which leaves isShowing as it was.
    return unloaded.then(*this, loadAgain).then(*this, [this] { afterLoad(); });
}

void UIView::throwWithoutData(const std::type_info& wanted) const {
    throw Exception(object().name + " must be opened with a " + fullClassName(wanted));
}

// ---- showing and hiding ----

void UIView::beginShow() {
    isShowing = true;
    setBlocksRaycasts(true);
}

void UIView::show(ViewPromise showPromise) {
    beginShow();
    showPromise.resolve(this);
}

void UIView::beginHide() {
    isShowing = hasShown = false;
    setBlocksRaycasts(false);
}

void UIView::hide(ViewPromise hidePromise) {
    beginHide();
    hidePromise.resolve(this);
}

void UIView::setBlocksRaycasts(bool blocks) {
    if (canvasGroup && !doNotSetBlocksRaycasts) canvasGroup->blocksRaycasts = blocks;
}

// ---- unloading ----

// A view whose hook throws must go all the same.
void UIView::runUnload(ViewPromise unloadPromise) {
    state = LoadState::UNLOADING;
    try {
        beginUnload(unloadPromise);
    } catch (...) {
        reportFailure(FailureKind::callback, std::current_exception(), "unloading " + object().name);
        // Needed when an override has thrown before it reached the base's beginUnload.
        endLoadedLife();
        unloadPromise.resolve(this);
    }
}

void UIView::beginUnload(ViewPromise unloadPromise) {
    state = LoadState::UNLOADING;
    endLoadedLife();
    unloadChildren().continueWith(*this, [this, unloadPromise] { unloadPromise.resolve(this); }).done();
}

Promise<> UIView::unloadChildren() {
    std::vector<ViewPromise> unloads;
    for (const Ref<UIView>& child : std::vector(childViews))
        if (child) child->runUnload(unloads.emplace_back());
    return allSettled(unloads);
}

void UIView::afterUnload() {
    state = LoadState::DONE_UNLOADING;
    loadDependencies.clear();
    // Ends what a hook has tied to whileLoaded since beginUnload.
    endLoadedLife();
    for (const Ref<UIView>& child : std::vector(childViews))
        if (child) child->afterUnload();
}

// ---- what ends with the view ----

Owner& UIView::whileLoaded() {
    // Made on first use. After an unload the next call makes a new one, so a cached view starts
    // afresh; destroying the view ends it through lifeToken.
    if (!loadedLife) {
        loadedLife = makeOwner<LoadedLife>();
        lifeToken().onCancel(*loadedLife, [life = loadedLife.get()] { life->endLife(); });
    }
    return *loadedLife;
}

void UIView::endLoadedLife() {
    // The field is emptied before the end, so a handler that comes back here finds nothing to end
    // twice.
    if (const auto ending = std::exchange(loadedLife, nullptr)) ending->endLife();
}

InputLock UIView::lockInput(std::string key, LockVisual visual) { return {whileLoaded(), std::move(key), visual}; }
