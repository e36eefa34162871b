/*
 * Collects the layers of the UI scene by object name when it wakes, and routes views, popups and
 * notifications into them. Callers get promises: a popup's carries the answer, a notification's
 * resolves once it is gone. Notifications wait in one queue for each template path, and a hidden
 * or closed one lets the next appear. Unloaded views start a timer that cleans up assets when the
 * menus are at rest. The layer map must be filled before anything asks for a layer.
 */
#include "game/ui/framework/UIManager.h"

#include "engine/canvas/Canvas.h"
#include "engine/graphics/Camera.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/AssetUtil.h"
#include "game/core/text/LocManager.h"
#include "game/ui/framework/lists/Fitters.h"
#include "game/ui/framework/popups/GenericKeyboardController.h"
#include "game/ui/framework/popups/Notifications.h"
#include "game/ui/toolkit/ShaderAnimationPool.h"

// These names are also the names of the layer objects in the scene: getUILayer looks a layer up by
// its enum name. Renaming one side alone makes layerOf throw.
void describe(EnumDescription<LayerType>& type) {
    type.value("Background", LayerType::Background)
        .value("Screen", LayerType::Screen)
        .value("Gameplay", LayerType::Gameplay)
        .value("HUD", LayerType::HUD)
        .value("Drawer", LayerType::Drawer)
        .value("Ticker", LayerType::Ticker)
        .value("Rewards", LayerType::Rewards)
        .value("Lobby", LayerType::Lobby)
        .value("Popups", LayerType::Popups)
        .value("FTUE", LayerType::FTUE)
        .value("Notification", LayerType::Notification)
        .value("FatalMessage", LayerType::FatalMessage)
        .value("Debug", LayerType::Debug)
        .value("InputLock", LayerType::InputLock)
        .value("Splash", LayerType::Splash);
}

void UIManager::describe(TypeDescription<UIManager>& type) {
    type.name("UIManager")
        .base<Component>()
        .field("uiCamera", &UIManager::uiCamera)
        .field("scaledCanvas", &UIManager::scaledCanvas)
        .field("topScaledCanvas", &UIManager::topScaledCanvas)
        .field("canvas", &UIManager::canvas, required);
}

UIManager::UIManager()
    : animatedUVPool(std::make_unique<ShaderAnimationPool>(PooledShaderValueType::UV,
                                                           propertyId("_Animated_UV_Pool_UI"), cUV_ANIM_SLOTS)) {}
// Defined here because the header only declares ShaderAnimationPool, and the unique_ptr needs the
// complete type to delete it.
UIManager::~UIManager() = default;

void UIManager::onWake() {
    ComponentSingleton::onWake();
    for (UILayer* const layer : object().getComponentsInChildren<UILayer>(true))
        layersByName[layer->object().name] = layer;
    for (const auto& [name, layer] : layersByName)
        layer->onViewUnloaded.add(*this, [this](UIView&) { cleanUpLater(); });
    // layerOf searches the map, so this has to follow the loop that fills it.
    layerOf(LayerType::Screen).allowHistory = true;
    // A notification that hides without being closed must also make room for the next in its
    // queue.
    layerOf(LayerType::Notification).onViewDidHide.add(*this, [this](UIView& view) {
        handleViewHide(view.path, view.id());
    });
}

void UIManager::onFrame() { animatedUVPool->updateShaderProperties(); }

void UIManager::onDestroy() {
    // The pool is cleaned up while this component is still whole, before the base class ends its
    // part.
    animatedUVPool->cleanup();
    ComponentSingleton::onDestroy();
}

bool UIManager::registerAnimatedUV(IPooledShaderAnimationController& controller) {
    return animatedUVPool->registerAnimator(controller);
}

bool UIManager::unregisterAnimatedUV(IPooledShaderAnimationController& controller) {
    return animatedUVPool->unregisterAnimator(controller);
}

// ---- layers and views ----

UILayer* UIManager::getUILayer(LayerType layer) const {
    const auto found = layersByName.find(enumName(layer));
    return found == layersByName.end() ? nullptr : found->second.get();
}

UILayer& layerOf(LayerType layer) {
    // For callers that can't go on without the layer; getUILayer returns null instead.
    if (UILayer* const found = UIManager::instance()->getUILayer(layer)) return *found;
    throw Exception("The UI scene has no layer " + std::string(enumName(layer)));
}

bool UIManager::isBusy() const {
    return std::ranges::any_of(layersByName, [](const auto& named) { return named.second && named.second->isBusy(); });
}

// What closed screens have used goes back to the system while the player looks at the next one. Game modes see to it
// themselves.
void UIManager::cleanUpLater() {
    constexpr float secondsOfRest = 2;
    // Each unloaded view starts the rest anew: with views closing at 0 and 1.5 seconds, the
    // clean-up comes at about 3.5.
    cleanUp.kill();
    cleanUp = delayedCall(*this, secondsOfRest, [this] {
        // A view is still coming or going, so another full rest is waited for.
        if (isBusy()) return cleanUpLater();
        if (!layerOf(LayerType::Gameplay).getCurrentView()) AssetUtil::cleanupAssets("UIManager").done();
    });
}

ViewPromise UIManager::loadViewIntoLayer(const std::string& path, LayerType layer, Box viewData) {
    UILayer& target = layerOf(layer);
    // Asking for the main menu while it is already current keeps the history. The reset comes
    // before addView, so that the menu is the first entry of the new one.
    if (path == TemplatePaths::MainMenuScreen && !viewData) {
        const UIView* const current = target.getCurrentView();
        if (!current || current->path != path) target.resetLayerHistory();
    }
    return target.addView(path, std::move(viewData));
}

ViewPromise UIManager::loadViewIntoLayer(UIView* view, LayerType layer, Box viewData) {
    return layerOf(layer).addView(view, std::move(viewData));
}

Promise<> UIManager::unloadViewForLayer(LayerType layer) { return layerOf(layer).unloadAndHideCurrentView(); }

Promise<> UIManager::unloadViewForLayer(LayerType layer, UIView* view) {
    return layerOf(layer).unloadAndHideView(view);
}

// ---- the generic popup ----

PopupPromise UIManager::openGenericPopup(GenericModalData modalData, LayerType layerType) {
    // The popup and the caller share this promise, so it must be stored in the data before that is
    // moved away on the next line.
    const PopupPromise result = modalData.alertPromise = PopupPromise(*this);
    loadViewIntoLayer(TemplatePaths::GenericModal, layerType, std::move(modalData))
        .then(*this, [](Ref<UIView> popup) { return popup ? all(popup->closed()) : Promise<>::resolved(); })
        .finally(*this, [result] { result.resolve(std::nullopt); })
        .done();
    return result;
}

PopupPromise UIManager::openGenericPopup(std::string title, std::string message, bool showCloseButton,
                                         std::string button1Text, std::function<void()> button1Action,
                                         std::string button2Text, std::function<void()> button2Action) {
    GenericModalData data{std::move(title), std::move(message), showCloseButton, GenericModalData::EntryMood::Neutral};
    // The names are fixed to the position: with an empty first text, the second button still
    // answers "2".
    if (!button1Text.empty()) data.addButton("1", std::move(button1Text), std::move(button1Action));
    if (!button2Text.empty()) data.addButton("2", std::move(button2Text), std::move(button2Action));
    return openGenericPopup(std::move(data));
}

PopupPromise UIManager::openGenericPopup(std::string title, std::string message, bool showCloseButton,
                                         GenericModalData::EntryMood entryMood, bool addButton) {
    GenericModalData data{std::move(title), std::move(message), showCloseButton, entryMood};
    // The answer is the fixed name "OK", while the label follows the player's language.
    if (addButton) data.addButton("OK", localized("common.ok"));
    return openGenericPopup(std::move(data));
}

// ---- the keyboard ----

void UIManager::openGenericKeyboard(std::string message, GenericKeyboardController::Completion onCompleteAction,
                                    GenericKeyboardController::Change onMessageChanged, int characterLimit,
                                    bool lockInput) {
    auto* const open = getComponent<GenericKeyboardController>();
    GenericKeyboardController& editor = open ? *open : object().addComponent<GenericKeyboardController>();
    // Only a new editor takes the lock. With one already open, replacing the lock would disturb
    // the edit that is under way.
    if (lockInput && !open) keyboardLock = InputLock(editor, "GENERIC_KEYBOARD_LOCK", LockVisual::none);
    editor.EditText(std::move(message), std::move(onCompleteAction), std::move(onMessageChanged), characterLimit,
                    !lockInput);
}

void UIManager::forceCancelAnyOpenGenericKeyboard() {
    if (auto* const editor = getComponent<GenericKeyboardController>()) editor->ForceCancel();
}

// ---- notifications: one of each template at a time ----

Promise<> UIManager::showNotification(const std::string& templatePath, Box loadData) {
    auto* const data = loadData.as<NotificationController::LoadData>();
    if (!data) throw Exception(templatePath + " must be shown with a NotificationController::LoadData");
    // Set before the data is moved into the layer below, so that the notification and the caller
    // hold the same promise.
    const Promise<> hidden = data->hidePromise = Promise<>(*this);
    const auto untilClosed = [this](Ref<UIView> view) {
        if (!view) return Promise<>::resolved();
        // Fetched before queueing, which may show the view at once. The path and id are copied for
        // the callback because the view itself may be gone by then.
        const Promise<Box> closed = view->closed();
        queueNotification(*view);
        return closed.then(*this, [this, path = view->path, id = view.id()] { handleViewHide(path, id); });
    };
    loadViewIntoLayer(templatePath, LayerType::Notification, std::move(loadData))
        .then(*this, untilClosed)
        .finally(*this, [hidden] { hidden.resolve(); })
        .done();
    return hidden;
}

bool UIManager::isMessageDisplayed(const std::string& path) const {
    const auto found = notificationsByPath.find(path);
    // One that is still waiting in the queue doesn't count as displayed.
    return found != notificationsByPath.end() && found->second.displayed;
}

void UIManager::queueNotification(UIView& view) {
    NotificationQueue& queue = notificationsByPath[view.path];
    queue.pending.emplace_back(&view);
    showNextNotification(queue);
}

void UIManager::handleViewHide(const std::string& path, ObjectId view) {
    const auto found = notificationsByPath.find(path);
    // Hiding and closing can both report the same view. The second report finds another id, or
    // none, and so can't push out the successor.
    if (found == notificationsByPath.end() || found->second.displayed.id() != view) return;
    found->second.displayed = nullptr;
    showNextNotification(found->second);
}

void UIManager::showNextNotification(NotificationQueue& queue) {
    while (!queue.displayed && !queue.pending.empty()) {
        const Ref<UIView> next = queue.pending.front();
        queue.pending.pop_front();
        // A view that was closed while it waited is dropped: with A closed and B loaded, A is
        // skipped, B is shown and the loop ends.
        if (!next || next->loadState() != UIView::LoadState::DONE_LOADING) continue;
        // Marked before showView, so that a call arriving during it finds the place taken.
        queue.displayed = next;
        next->layer->showView(next.get()).done();
    }
}
