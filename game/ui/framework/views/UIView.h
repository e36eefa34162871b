// The base of everything that a layer opens, and of the parts of it that load by themselves. The hooks run in this
// order, and each override calls that of its base:
//
//     beginLoad  afterLoad  beginShow  didShow  ...  beginUnload  beginHide  didHide  afterUnload
//
// Most views override `afterLoad` alone and fill themselves from `loadData<T>()`.
#pragma once
#include "engine/async/Promise.h"
#include "engine/async/Task.h"
#include "engine/base/Box.h"
#include "engine/base/Ref.h"
#include "engine/scene/Component.h"
#include "game/core/events/EventHub.h"
#include "game/ui/framework/locks/InputLock.h"

class CanvasGroup;
class UILayer;
class UIView;

using ViewPromise = Promise<Ref<UIView>>;

class UIView : public Component {
public:
    static void describe(TypeDescription<UIView>& type);

    enum class LoadState { NONE, LOADING, DONE_LOADING, PENDING_UNLOAD, UNLOADING, DONE_UNLOADING };

    bool autoShowHide = true;    // shows as soon as it has loaded
    bool cache = false;          // its layer keeps it after the unload, for the next load without data
    bool lockOnLoad = true;      // no input while it loads, shows and hides
    bool allowMultiple = false;  // asked for twice in one frame, it opens twice
    std::string path;            // of its template
    bool isShowing = false;
    Ref<UILayer> layer;
    Ref<UIView> parentView;  // found at waking: a view that has never been active isn't loaded with its parent

    LoadState loadState() const { return state; }
    void setLoadState(LoadState now) { state = now; }
    bool doneShowing() const { return hasShown; }

    // An exception in one of the first two fails the load. `restoreState` is what `saveState` gave, on the way back.
    virtual void beginLoad(ViewPromise loadPromise, Box data, Box restoreState);
    virtual void afterLoad();
    virtual void beginShow();
    virtual void show() { beginShow(); }
    virtual void show(ViewPromise showPromise);
    virtual void didShow() { hasShown = true; }
    virtual void beginHide();
    virtual void hide() { beginHide(); }
    virtual void hide(ViewPromise hidePromise);
    virtual void didHide() {}
    virtual void beginUnload(ViewPromise unloadPromise);
    virtual Box saveState() { return {}; }
    virtual void afterUnload();

    // The load waits for it, if it is added before the base's `beginLoad` runs.
    void addLoadDependency(Promise<> promise);
    template<HasCore R>
        requires(!std::is_void_v<typename R::Value>)
    void addLoadDependency(const R& result) {
        addLoadDependency(all(result));
    }
    // Unloads and loads again where it stands, without its layer.
    Promise<> reload(Box viewData);

    // What the view, or the view around it, was opened with. Throws when that is no T.
    template<class T>
    T& loadData() const {
        if (T* const found = given.as<T>()) return *found;
        throwWithoutData(typeid(T));
    }
    template<class T>
    T* optionalLoadData() const {
        return given.as<T>();
    }

    // Resolves when its layer has closed the view, in whatever way; with the answer, if one was set.
    Promise<Box> closed() const { return closing; }
    void setAnswer(Box value) { answer = std::move(value); }

    // An owner that ends when the unload begins or the view is destroyed. Listeners, handlers, tweens and waits that
    // belong to it need no undoing, also in a cached view.
    Owner& whileLoaded();
    // Both end with `whileLoaded()`.
    InputLock lockInput(std::string key, LockVisual visual = LockVisual::spinner);
    template<class E>
    void subscribe(std::function<void(const E&)> handler, std::function<bool(const E&)> filter = {}) {
        EventHub::instance()->subscribe<E>(whileLoaded(), std::move(handler), std::move(filter));
    }
    template<class View, class Result, class Argument>
    void subscribe(Result (View::*handler)(Argument)) {
        using E = std::remove_cvref_t<Argument>;
        subscribe<E>([this, handler](const E& event) { (static_cast<View*>(this)->*handler)(event); });
    }

protected:
    void onWake() final;
    virtual void onViewWake() {}  // in place of `onWake`

    virtual Promise<> loadChildren(Box data, Box restoreState);
    virtual Promise<> unloadChildren();

    Ref<CanvasGroup> canvasGroup;

private:
    friend class UILayer;
    class LoadedLife;

    // The hooks with what must happen whatever a subclass does in them.
    void runLoad(ViewPromise loadPromise, Box data, Box restoreState);
    void runUnload(ViewPromise unloadPromise);
    void endLoadedLife();

    Task<> loadChild(Ref<UIView> child, ViewPromise loaded, Box data, Box restoreState);
    bool isOwnChild(const UIView& view) const;
    void setBlocksRaycasts(bool blocks);
    [[noreturn]] void throwWithoutData(const std::type_info& wanted) const;

    bool doNotSetBlocksRaycasts = false;
    LoadState state = LoadState::NONE;
    bool hasShown = false;
    std::vector<Promise<>> loadDependencies;
    std::vector<Ref<UIView>> childViews;
    Box given, answer;
    Promise<Box> closing;
    std::shared_ptr<LoadedLife> loadedLife;
};
