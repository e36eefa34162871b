// Views that tell the player something and go by themselves.
#pragma once
#include "engine/async/Routine.h"
#include "engine/scene/RectTransform.h"
#include "game/ui/framework/views/UIScreen.h"

class Text;

// A title and a message for some seconds. `UIManager::showNotification` shows those of one template in turn.
class NotificationController : public UIScreen {
public:
    static void describe(TypeDescription<NotificationController>& type);

    struct LoadData {
        std::string title = {}, message = {};
        float delaySeconds = 0;    // only carried
        float showForSeconds = 2;  // from the end of its way in
        Promise<> hidePromise = {};
    };

    void beginLoad(ViewPromise loadPromise, Box data, Box restoreState) override;
    void didShow() override;
    void didHide() override;
    void afterUnload() override;
    void dismiss() override;  // only while its time runs
    void cleanup();

private:
    Routine showFor(float duration);

    Ref<Text> titleText, messageText;
    std::optional<RoutineHandle> showForRoutine;
};

// One line.
class AutoDismissNotification : public UIScreen {
public:
    static void describe(TypeDescription<AutoDismissNotification>& type);

    struct LoadData {
        std::string text;
    };

    void afterLoad() override;
    void didShow() override;

private:
    Ref<Text> textLabel;
    float showForSeconds = 2;
};

// Moves a toast below what it would cover: a match's plates and the words of its referee, or the title of the open
// popup.
class ToastPlace : public Component {
public:
    static void describe(TypeDescription<ToastPlace>& type);
    void choose();  // as it begins to show

protected:
    void onWake() override;

private:
    Ref<RectTransform> toast;
    Vec2 usual;
};
