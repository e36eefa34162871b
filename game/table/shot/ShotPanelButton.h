// What the buttons for spin and elevation share: a press opens the panel, and its release closes it. After a short tap
// it stays open for a second touch. Only a person who has the turn at this device can open it.
#pragma once
#include <memory>
#include <optional>

#include "engine/canvas/PointerEvents.h"
#include "game/table/shot/TouchSensitivityTracker.h"

class NewCueStickController;
class PoolEngineManager;
class RuzuDuzuPlayer;
class Selectable;
struct SpinModalData;

class ShotPanelButton : public Component,
                        public DragHandler,
                        public BeginDragHandler,
                        public PointerDownHandler,
                        public PointerUpHandler {
public:
    static void describe(TypeDescription<ShotPanelButton>& type);

    // The panel opens, closes; the scrim of the second touch comes and goes.
    Event<> onEnable, onDisable, onEnableScrim, onDisableScrim;

    bool IsShowing() const { return isShowing; }
    virtual void onShow();
    virtual void onHide();
    virtual void enable();
    virtual void disable();
    virtual std::shared_ptr<RuzuDuzuPlayer> player() const;

    void onPointerDown(PointerEvent& event) override;
    void onBeginDrag(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onPointerUp(PointerEvent& event) override;

protected:
    void onEnabled() override { enable(); }
    void onDisabled() override { disable(); }
    virtual void open() = 0;  // shows what the cue has now
    virtual void drag(const PointerEvent& event) = 0;
    bool isControlledByOpponent() const;
    bool isInTieBreaker() const;
    NewCueStickController* cue() const;  // none without a cue ball on the table

private:
    void toggleAimViewIfNecessary();

    Ref<Selectable> button;
    std::optional<int> currentPointerId;  // the finger that owns the panel
    std::optional<double> interactionStartTime;
    TouchSensitivityTracker touchSensitivityTracker;
    bool preSpinMode = false;  // open after a short tap, waiting for the second touch
    bool isShowing = false;
};
