// What the buttons for spin and elevation share: a press opens the panel, and its release closes it. After a short tap
// it stays open for a second touch. Only a person who has the turn at this device can open it.
#pragma once
#include <memory>
#include <optional>

#include "engine/canvas/PointerEvents.h"
#include "game/table/shot/TouchSensitivityTracker.h"

class NewCueStickController;
class RectTransform;
class RuzuDuzuPlayer;
class Selectable;

class ShotPanelButton : public Component,
                        public BeginDragHandler,
                        public DragHandler,
                        public PointerDownHandler,
                        public PointerUpHandler {
public:
    static void describe(TypeDescription<ShotPanelButton>& type);

    // The panel opens, closes; the scrim that waits for the second touch comes and goes.
    Event<> onEnable, onDisable, onEnableScrim, onDisableScrim;

    bool IsShowing() const { return isShowing; }
    virtual void onShow();
    virtual void onHide();
    void enable();
    void disable();

    void onPointerDown(PointerEvent& event) override;
    void onBeginDrag(PointerEvent& event) override;
    void onDrag(PointerEvent& event) override;
    void onPointerUp(PointerEvent& event) override;

protected:
    void onEnabled() override { enable(); }
    void onDisabled() override { disable(); }

    virtual void showCue(const NewCueStickController& cue, bool instant) = 0;
    virtual void drag(Vec2 way, NewCueStickController& cue) = 0;  // in units of the canvas

    virtual std::shared_ptr<RuzuDuzuPlayer> player() const;
    NewCueStickController* cue() const;  // of that player; none without a cue ball on the table
    bool isControlledByOpponent() const;
    bool isInTieBreaker() const;  // which is played without spin and elevation

private:
    static void leaveCloseView();
    void centerPanel();
    void endSecondTouch();

    Ref<Selectable> button;
    Ref<RectTransform> panel;
    TouchSensitivityTracker touchSensitivityTracker;
    std::optional<int> finger;        // that owns the panel
    std::optional<double> pressedAt;  // by the press that opened it
    bool waitsForSecondTouch = false, isShowing = false;
};
