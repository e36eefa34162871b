// The few movements that all screens share. They run on real time and move only what is seen, so they work inside
// layout groups; all but `Spin` need a `CanvasGroup` on their object.
#pragma once
#include <vector>

#include "engine/base/Event.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

// Turns its object with the clock, around its middle.
class Spin : public Component {
public:
    static void describe(TypeDescription<Spin>& type);
    float degreesPerSecond = 360;

protected:
    void onWake() override;
    void onFrame() override;

private:
    float shown = -1;
};

// Lets the glow of something that is ready to claim swell and fade.
class Breathe : public Component {
public:
    static void describe(TypeDescription<Breathe>& type);

protected:
    void onFrame() override;
};

// Brings the first children of its object in one after the other.
class Entrance : public Component {
public:
    static void describe(TypeDescription<Entrance>& type);
    void rise();  // as the cards of a new screen do
    void pop();   // as rewards do, all of them
    void skip();

    Event<> onPopped;  // for each child as it appears

protected:
    void onDisabled() override { skip(); }

private:
    std::vector<Object*> activeChildren() const;
    std::vector<Tween> running;
};

// Draws the eye to its object.
class Emphasis : public Component {
public:
    static void describe(TypeDescription<Emphasis>& type);
    void swell();   // a counter or a bar has arrived
    void refuse();  // shakes its head

    Event<> onRefused;

protected:
    void onDisabled() override { running.complete(); }

private:
    Tween running;
};
