// The cue ball in play. A tap asks for the screen that offers the others; a held press opens a row of them, in which
// the one under the finger grows, and the release takes it.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/canvas/PointerEvents.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

class RuzuDuzuPlayer;
class TavButton;
class Text;
class WebImage;
struct ClientSettings;
struct Inventory;
struct InventoryCueBall;

// On the event bus: the button greets the cue ball in play, and the aiming lines do so with it.
struct CueBallImageChangedEvent {
    std::shared_ptr<InventoryCueBall> inventoryCueBall;
};

// One cue ball of the row.
class CueBallButtonQuickSelectItemController : public Component {
public:
    static void describe(TypeDescription<CueBallButtonQuickSelectItemController>& type);
    Event<> onShow, onHide, onSelect, onDeselect;

    void setData(const std::string& id);
    const std::string& getCueBallId() const { return cueBallId; }
    const std::shared_ptr<InventoryCueBall>& getInventoryCueBall() const { return inventroyCueBall; }
    void show();
    void hide(bool lingers);
    void setSelect(bool select);
    void growTowards(float scale, float seconds);

private:
    Ref<WebImage> icon;
    Ref<Text> cueBallName, quantity;
    std::string cueBallId;
    std::shared_ptr<InventoryCueBall> inventroyCueBall;
    bool isSelected = false, isShowing = false;
    Tween hiding;
};

class CueBallButtonController : public Component,
                                public DragHandler,
                                public PointerDownHandler,
                                public PointerUpHandler {
public:
    static void describe(TypeDescription<CueBallButtonController>& type);
    using CueBall = std::shared_ptr<InventoryCueBall>;

    Event<> onEquip, onDeduct, onEquipScreen, onDisable;
    bool disableQuickSelect = false;

    void setCueBall(const CueBall& cueBall, bool playEquipCueBallAnim, bool forcePlay);
    // The picture alone, also of somebody else's. Resolves with whether it was found.
    Promise<bool> forceSetCueBallImage(const std::string& cueBallId);
    Promise<bool> setCueBallImage(const CueBall& cueBall);
    void playFirstCueBallEquipAnim(bool isPlayersTurn, bool reset);
    // Arms the animation for one that is used up.
    void setCueBallDeductData(int oldCount, int newCount);
    void playCueBallDeductAnim();
    void checkForDeductionAfterEquip();

    // The balls that he can play: the equipped one, his favourites, then by their last use.
    static std::vector<CueBall> quickSelectOrder(const Inventory& inventory, const ClientSettings& settings,
                                                 const std::string& equippedId);
    void updateQuickSelectCueBalls();
    bool isControlledByOpponent() const;

    virtual void enable();
    virtual void disable();
    void onPointerDown(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onPointerUp(PointerEvent& event) override;

protected:
    void onEnabled() override { enable(); }
    void onDisabled() override { disable(); }
    void onFirstFrame() override;
    void onFrame() override;

private:
    using Item = Ref<CueBallButtonQuickSelectItemController>;
    struct Press {
        PointerEvent event;
        double startTime;
    };

    bool takesInput() const;
    bool keepsOrder(const std::vector<CueBall>& newOrder, const std::string& equippedId) const;
    void handleHorizontalPositionScaling();
    void onShowQuickSelect();
    void onHideQuickSelect(bool showSelectionAnim);
    Task<> showCueBall(CueBall cueBall, bool animates);
    void playCueBallEquipAnim();
    void showCount(std::optional<int> count);
    void updateOwnCount();

    Ref<TavButton> button;
    Ref<WebImage> cueBallImage;
    Ref<Text> nameField, countField;
    std::vector<Item> cueballs;
    float cueBallDeductAnimDelay = 0.5f;
    float maxScale = 1.3f, minScale = 1, scalingSpeed = 0.1f, sensitivity = 1;

    CueBall displayedEquippedCueBall;
    std::vector<CueBall> sortedQuickSelectCueBalls;
    Item selectedCueBall;
    std::optional<Press> press;
    int decrementTargetCount = 0;
    bool firstCueBallEqipAnimShow = true, playDecrementCueBallAnim = false, quickSelectIsVisible = false;
};
