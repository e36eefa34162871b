// Counts who shows something in a view. While nobody does, its canvases and cameras are off: cameras at once, canvases
// a little later. A screen has gone when its count is zero.
#pragma once
#include <vector>

#include "engine/base/Event.h"
#include "engine/motion/StateBehaviour.h"
#include "engine/scene/Component.h"

class Camera;
class Canvas;

class VisibilityManager : public Component {
public:
    static void describe(TypeDescription<VisibilityManager>& type);
    static constexpr float disableCanvasesDelayTime = 2.5f;

    Event<> onShow, onHidden;
    int visible() const { return count; }
    bool IsVisible() const { return count > 0; }

    void IncrementVisible();
    void DecrementVisible();
    void SwitchOn();
    void SwitchOff();

    void setCanvasesEnabled(bool enable);
    void setCamerasEnabled(bool enable);
    void setCamerasCanvasesAndComponentsEnabled(bool enable);

protected:
    void onWake() override { count = 0; }
    void onEnabled() override { setCamerasCanvasesAndComponentsEnabled(IsVisible()); }
    void onDestroy() override;

private:
    void change(int to);

    int count = 0;
    std::vector<Ref<Canvas>> disableCanvasesWhenOff;
    std::vector<Ref<Camera>> disableCamerasWhenOff;
};

// Switches the view of the animator's object off while its state is active, whatever the count.
class VisibilityZeroBehaviour : public StateBehaviour {
public:
    static void describe(TypeDescription<VisibilityZeroBehaviour>& type);
    void entered(Animator& animator) override;
    void exited(Animator& animator) override;

private:
    Ref<VisibilityManager> visibilityManager;
};
