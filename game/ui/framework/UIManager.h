// The root of the UI scene: it finds the layers, opens views into them, and shows popups and notifications.
// Dialogs.h has the short forms that most screens need.
#pragma once
#include <deque>
#include <map>

#include "engine/motion/Tween.h"
#include "game/core/startup/ComponentSingleton.h"
#include "game/ui/framework/TemplatePaths.h"
#include "game/ui/framework/popups/GenericModalData.h"
#include "game/ui/framework/views/LayerType.h"
#include "game/ui/framework/views/UILayer.h"

class Camera;
class Canvas;
class IPooledShaderAnimationController;
class InventoryScreenController;
class ScaleToFitAspect;
class ShaderAnimationPool;
class StoreBadgeController;

class UIManager : public ComponentSingleton<UIManager> {
public:
    static void describe(TypeDescription<UIManager>& type);
    static constexpr const char* sceneName = "UI";
    static constexpr int cUV_ANIM_SLOTS = 50;

    UIManager();
    ~UIManager() override;

    Ref<Camera> uiCamera;
    Ref<Canvas> canvas;                                   // also what to hand to `EventSystem::raycastAll`
    Ref<ScaleToFitAspect> scaledCanvas, topScaledCanvas;  // of the screens, and of the popups
    // Each is set by that controller itself.
    Ref<StoreBadgeController> storeBadgeController;
    Ref<InventoryScreenController> inventoryScreenController;

    UILayer* getUILayer(LayerType layer) const;
    bool isBusy() const;  // a view is on its way in or out, in any layer

    // Resolves when the view has loaded. The main menu without data begins a new history.
    ViewPromise loadViewIntoLayer(const std::string& path, LayerType layer, Box viewData = {});
    ViewPromise loadViewIntoLayer(UIView* view, LayerType layer, Box viewData = {});
    Promise<> unloadViewForLayer(LayerType layer);
    Promise<> unloadViewForLayer(LayerType layer, UIView* view);

    PopupPromise openGenericPopup(GenericModalData modalData, LayerType layerType = LayerType::Popups);
    // The buttons answer "1" and "2"; one without a text is left out.
    PopupPromise openGenericPopup(std::string title, std::string message, bool showCloseButton, std::string button1Text,
                                  std::function<void()> button1Action = {}, std::string button2Text = {},
                                  std::function<void()> button2Action = {});
    // The button answers "OK".
    PopupPromise openGenericPopup(std::string title, std::string message, bool showCloseButton,
                                  GenericModalData::EntryMood entryMood, bool addButton);

    // `loadData` is a `NotificationController::LoadData` or derives from it. Resolves when the notification is gone.
    Promise<> showNotification(Box loadData) {
        return showNotification(TemplatePaths::Notification, std::move(loadData));
    }
    Promise<> showNotification(const std::string& templatePath, Box loadData);
    bool isMessageDisplayed(const std::string& path) const;

    // One edit at a time: a second one is completed at once, without success. Both callbacks may be empty. A tap beside
    // the editor cancels it; without the lock it takes the text as it is.
    void openGenericKeyboard(std::string message,
                             std::function<void(bool success, const std::string&)> onCompleteAction,
                             std::function<void(const std::string&)> onMessageChanged, int characterLimit,
                             bool lockInput = true);
    void forceCancelAnyOpenGenericKeyboard();

    // False when all slots are taken.
    bool registerAnimatedUV(IPooledShaderAnimationController& controller);
    bool unregisterAnimatedUV(IPooledShaderAnimationController& controller);

protected:
    void onWake() override;
    void onFrame() override;
    void onDestroy() override;

private:
    struct NotificationQueue {
        std::deque<Ref<UIView>> pending;
        Ref<UIView> displayed;
    };

    void queueNotification(UIView& view);
    void handleViewHide(const std::string& path, ObjectId view);
    void showNextNotification(NotificationQueue& queue);
    void cleanUpLater();

    std::map<std::string, Ref<UILayer>, std::less<>> layersByName;
    std::map<std::string, NotificationQueue> notificationsByPath;
    InputLock keyboardLock;  // ends with the editor
    Tween cleanUp;           // waits until the menus are at rest
    const std::unique_ptr<ShaderAnimationPool> animatedUVPool;
};

// Every UI scene has all of them.
UILayer& layerOf(LayerType layer);
