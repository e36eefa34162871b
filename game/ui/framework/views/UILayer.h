// Holds the views of one kind and leads them through their hooks. Unless it allows several, a new view replaces the
// one before it: the old one unloads first, and stays on display until the new one begins to show.
#pragma once
#include <optional>

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "game/core/collections/Queues.h"
#include "game/ui/framework/views/UIView.h"

class Template;

class UILayer : public Component {
public:
    static void describe(TypeDescription<UILayer>& type);

    Event<UIView&> onViewBeginLoad, onViewLoaded, onViewShow, onViewDidShow;
    Event<UIView&> onViewHide, onViewDidHide, onViewBeginUnload, onViewUnloaded;
    bool allowMultipleViews = false, allowHistory = false;

    // ---- opening. A load begins in the next frame. When it fails, the view that it was to replace goes on.
    // `reverseAnimation` marks the way back: the view gets its saved state and shows in any case.
    ViewPromise addView(const std::string& path, Box data = {}, bool reverseAnimation = false);
    ViewPromise addView(UIView* view, Box viewData = {}, bool reverseAnimation = false);  // moves it here
    ViewPromise loadView(UIView* view, Box data = {}, bool reverseAnimation = false);
    // The cached one only without data. Null, and a line in the log, when the template is missing or broken.
    UIView* createViewFromPath(const std::string& path, const Box& data = {});

    // Where it stands, with the data that it was opened with.
    Promise<> reloadCurrentView();

    ViewPromise showView(UIView* view);
    ViewPromise showCurrentView();
    void completeShowView(UIView* shownView);

    // ---- closing: the whole of it
    Promise<> unloadAndHideView(UIView* view) { return close(view, true); }
    Promise<> unloadAndDestroyView(UIView* view) { return close(view, false); }
    Promise<> hideAndDestroyView(UIView* view);  // without the unload hook
    Promise<> unloadAndHideCurrentView() { return unloadAndHideView(currentView.get()); }
    Promise<> unloadAndHideUIViews(const std::vector<Ref<UIView>>& uiViews);
    // When there are several views, the cached ones stay.
    Promise<> unloadAndHideAllViews() { return closeAll(true); }
    Promise<> unloadAndDestroyAllViews() { return closeAll(false); }

    // ---- closing: its steps
    ViewPromise unloadView(UIView* view);  // one that is loading finishes that first
    Promise<std::vector<Ref<UIView>>> unloadAllViews(bool disableAutoHide = false);
    ViewPromise hideView(UIView* view);
    ViewPromise hideCurrentView();
    void completeUnload(UIView* view);

    // ---- views that are kept by path
    void cacheView(const std::string& viewPath);  // makes it without loading it
    UIView* getCachedView(const std::string& key) const;
    void destroyCachedView(const std::string& viewPath);

    // ---- history
    ViewPromise goBack(Box customLoadData = {});
    void resetLayerHistory() { history.clear(); }
    void setHistory(const std::vector<std::string>& newHistory);
    void removeLastViewFromHistory();
    std::optional<std::string> getLastViewInHistory() const;      // that is the present one
    std::optional<std::string> getPreviousViewInHistory() const;  // to which `goBack` leads
    int getHistoryCount() const { return static_cast<int>(history.size()); }

    UIView* getCurrentView(bool includeUnloadedView = false) const;
    template<class T>
    T* getView() const {
        for (const Ref<UIView>& view : loadedViews)
            if (T* const found = dynamic_cast<T*>(view.get())) return found;
        return nullptr;
    }
    std::vector<Ref<UIView>> views() const;  // the oldest first
    bool isInitializingView(const UIView* view) const;
    bool isBusy() const;  // a view is on its way in or out

protected:
    void onWake() override;
    void onFirstFrame() override;
    void onFrame() override;

private:
    // A load, show or hide of one view.
    struct Step {
        explicit Step(const UILayer& layer) : hook(layer), outcome(layer) {}
        ViewPromise hook;     // the view settles it
        ViewPromise outcome;  // the layer settles it, when it has done its part too
        InputLock lock;
        bool hasBegun = false;
        bool isCalledOff = false;  // the view was closed meanwhile: nothing has gone wrong
    };
    // What the layer has under way with one view, from the first request until it is closed.
    struct Tenant {
        Ref<UIView> view;
        Promise<Box> closed;
        std::shared_ptr<Step> load = {}, show = {}, hide = {};
        std::optional<ViewPromise> queuedUnload = {};  // asked for while it loaded
    };
    using TenantPointer = std::shared_ptr<Tenant>;
    struct LoadRequest {
        Box data = {};
        bool isWayBack = false;
        bool isFallback = false;  // stands in for a load that failed
    };
    struct Visit {
        std::string path;
        Box data = {}, savedState = {};
        ObjectId view = 0;
        int number = 0;
    };

    TenantPointer findTenant(const UIView* view) const;
    TenantPointer tenantOf(UIView& view);
    bool isHere(const TenantPointer& tenant) const;
    void moveOut(const TenantPointer& tenant, Box answer);
    InputLock lockFor(const UIView& view, std::string_view prefix, const Step& step);
    void leaveQueue(UIView* view);

    ViewPromise requestLoad(UIView* view, LoadRequest request);
    TenantPointer startingLoadOf(const UIView& view) const;
    Task<> runLoad(TenantPointer tenant, std::shared_ptr<Step> step, LoadRequest request);
    UIView* viewToReplace(const UIView& view) const;
    void beginViewLoad(UIView& view, Step& step, const LoadRequest& request);
    void completeLoad(const TenantPointer& tenant, const LoadRequest& request);
    void recoverFromFailedLoad(const TenantPointer& tenant, const LoadRequest& request);
    void reviveReplacedView(UIView& view);
    void stopStartingLoad(Tenant& tenant);
    void retireReplacedViews();

    Task<> runShow(TenantPointer tenant, std::shared_ptr<Step> step);
    void stopShow(Tenant& tenant);
    void retireAllBut(const UIView* view);
    Task<> runHide(TenantPointer tenant, std::shared_ptr<Step> step);
    void forgetHide(Tenant& tenant);
    Task<Ref<UIView>> runUnload(Ref<UIView> view);
    Task<> runClose(TenantPointer tenant, bool unloads, bool hides);
    Promise<> close(UIView* view, bool hides);
    Promise<> closeAll(bool hides);

    const Object& templateAt(const std::string& path);
    void keepInCache(UIView& view);
    void recordVisit(const UIView& view, const Box& data);
    void saveStateOf(UIView& view);
    Box savedStateOf(const std::string& path) const;

    std::string defaultViewPath;
    Ref<UIView> defaultView, currentView;
    SpecialQueue<Ref<UIView>> loadedViews;
    std::vector<TenantPointer> tenants;
    OrderedMap<std::string, Ref<UIView>> loadedViewByName;
    std::vector<std::shared_ptr<Template>> recentTemplates;  // what was just closed is often opened again
    std::vector<Visit> history;
    int visitCount = 0;
};

// On the UI manager's object: objects of the scene from which views are copied, in place of the template of that path.
class TemplateAssets : public Component {
public:
    static void describe(TypeDescription<TemplateAssets>& type);
    Object* getTemplateByName(const std::string& name) const;

    OrderedMap<std::string, Ref<Object>> templateByName;
};
