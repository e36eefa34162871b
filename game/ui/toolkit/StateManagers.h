// A view with several looks, switched by index: which objects are on, which canvases draw, which colours and pictures
// are shown, which messengers are true. A state's own calls come before its look changes.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Actions.h"
#include "engine/scene/Component.h"

class BooleanEventMessenger;
class Canvas;
class Graphic;
class Image;
class Material;
struct Sprite;

class StateManager : public Component {
public:
    static void describe(TypeDescription<StateManager>& type);
    int activeState() const { return current; }  // -1: none
    virtual int stateCount() const = 0;
    // The state that is shown already is not entered again, unless it allows a refresh.
    virtual void GoToState(int index) = 0;
    void GoToNextState() { GoToState(nextState()); }  // after the last one comes the first
    void GoToPreviousState() { GoToState(previousState()); }
    void GoToRandomState();  // another one, where there is a choice

protected:
    explicit StateManager(int first = -1) : current(first) {}
    int nextState() const { return current + 1 >= stateCount() ? 0 : current + 1; }
    int previousState() const { return current < 1 || current > stateCount() ? stateCount() - 1 : current - 1; }
    bool isState(int index) const { return index >= 0 && index < stateCount(); }
    // False when there is nothing to do.
    bool enter(int index, bool allowsRefresh = false);

    int current;
    int previousIndex = -1;  // the one that was applied last
};

struct ViewState {
    static void describe(TypeDescription<ViewState>& type);
    std::string stateName;
    bool allowRefresh = false;
    Actions onStateActive;
};

struct SceneObjectState : ViewState {
    static void describe(TypeDescription<SceneObjectState>& type);
    std::vector<Ref<Object>> enableObjects;
};

// Below 0 all managed objects are off; above the last state only those of all states are on.
class SceneObjectStateManager : public StateManager {
public:
    static void describe(TypeDescription<SceneObjectStateManager>& type);
    std::vector<SceneObjectState> states;
    std::vector<Ref<Object>> objectsInAllStates;
    std::vector<Ref<Object>> allSceneObjects;  // its children unless the template lists them
    int stateCount() const override { return static_cast<int>(states.size()); }
    void GoToState(int index) override;

protected:
    void onTemplateLoaded() override;
};

struct CanvasState : ViewState {
    static void describe(TypeDescription<CanvasState>& type);
    std::vector<Ref<Canvas>> enableCanvases;
};

// The same with canvases.
class CanvasStateManager : public StateManager {
public:
    static void describe(TypeDescription<CanvasStateManager>& type);
    std::vector<CanvasState> states;
    std::vector<Ref<Canvas>> canvasesInAllStates, canvases;
    int stateCount() const override { return static_cast<int>(states.size()); }
    void GoToState(int index) override;

protected:
    void onTemplateLoaded() override;
};

struct BooleanEventState : ViewState {
    static void describe(TypeDescription<BooleanEventState>& type);
    std::vector<Ref<BooleanEventMessenger>> BooleanEventMessengers;
};

// The same with messengers, which are sent true or false.
class BooleanEventStateManager : public StateManager {
public:
    static void describe(TypeDescription<BooleanEventStateManager>& type);
    std::vector<BooleanEventState> states;
    std::vector<Ref<BooleanEventMessenger>> messengersInAllStates, allMessengers;
    int stateCount() const override { return static_cast<int>(states.size()); }
    void GoToState(int index) override;
    void GoToActiveState();  // applies it again in any case

protected:
    void onEnabled() override;
};

struct ColorStateItem {
    static void describe(TypeDescription<ColorStateItem>& type);
    Ref<Graphic> graphic;
    Color color;
    std::shared_ptr<Material> material;  // none: the usual one
    float tweenDelay = 0, tweenDuration = 0;
};

struct ColorState {
    static void describe(TypeDescription<ColorState>& type);
    std::string stateName;
    std::vector<ColorStateItem> graphics;
    Actions onStateEnter;
};

// Snaps to its state whenever it is enabled. An index below 0 is ignored.
class ColorStateManager : public StateManager {
public:
    ColorStateManager() : StateManager(0) {}
    static void describe(TypeDescription<ColorStateManager>& type);
    std::vector<ColorState> states;
    int stateCount() const override { return static_cast<int>(states.size()); }
    void GoToState(int index) override { TweenToState(index); }
    void TweenToState(int index) { show(index, false); }
    void SnapToState(int index) { show(index, true); }
    void SnapToNextState() { SnapToState(nextState()); }
    void SnapToPreviousState() { SnapToState(previousState()); }
    void KillTweens();

protected:
    void onEnabled() override;
    void onDisabled() override { KillTweens(); }

private:
    void show(int index, bool instant);
};

struct ImageStateItem {
    static void describe(TypeDescription<ImageStateItem>& type);
    Ref<Image> image;
    std::shared_ptr<Sprite> sprite;
};

struct ImageState {
    static void describe(TypeDescription<ImageState>& type);
    std::string stateName;
    std::vector<ImageStateItem> images;
    Actions onStateEnter;
};

// The same with pictures.
class ImageStateManager : public StateManager {
public:
    ImageStateManager() : StateManager(0) {}
    static void describe(TypeDescription<ImageStateManager>& type);
    std::vector<ImageState> states;
    int stateCount() const override { return static_cast<int>(states.size()); }
    void GoToState(int index) override;

protected:
    void onEnabled() override;
};
