// The base of every screen, modal and toast: a view that comes and goes by its animator's flag "on", answers the back
// key and can close itself.
#pragma once
#include "engine/base/Event.h"
#include "game/ui/framework/views/UIView.h"

class Animator;
class UIScreen;
class VisibilityManager;

struct ScreenBeginShowEvent : EventHubEvent {
    Ref<UIScreen> screen;
};
struct ScreenBeginHideEvent : EventHubEvent {
    Ref<UIScreen> screen;
};
struct ScreenSetTitleEvent : EventHubEvent {
    std::string title;
};

class UIScreen : public UIView {
public:
    static void describe(TypeDescription<UIScreen>& type);

    bool ignoreBackButton = false;
    Event<> onSHOW, onHIDE;

    // Unless the template names one: that of its own object, if it has the flag.
    Animator* animator() const;

    void beginShow() override;
    void show() override;
    void show(ViewPromise showPromise) override;  // takes half a second
    void beginHide() override;
    void hide() override;
    void hide(ViewPromise hidePromise) override;  // the same, or until its visibility manager counts nobody

    virtual void setScreenTitle() { setScreenTitle(object().name); }
    // A screen that deals with the key itself resolves. A rejection asks for what its layer usually does.
    virtual Promise<> onBackButton();
    // Does nothing unless the screen is loaded, so a second tap is harmless.
    virtual void dismiss();
    void dismissWith(Box answer);  // for whoever waits for `closed()`

    // Called before the application reloads: the next screen publishes on the new hub.
    static void aboutToReload();

protected:
    void setScreenTitle(std::string title);

private:
    void startShowing();
    void startHiding();
    void setShowFlag(bool on);

    Ref<Animator> namedAnimator;
    Ref<VisibilityManager> visibilityManager;  // that of its own object unless set
};
