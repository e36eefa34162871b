// What answers clicks that another object receives, such as the trigger area of a marker.
#pragma once
#include "engine/canvas/PointerEvents.h"

class CustomInputEventHandler : public Component {
public:
    static void describe(TypeDescription<CustomInputEventHandler>& type);
    virtual void onClicked(PointerEvent& event) = 0;
};

class InputEventHandlers : public Component, public PointerClickHandler {
public:
    static void describe(TypeDescription<InputEventHandlers>& type);
    Ref<CustomInputEventHandler> handler;
    void onPointerClick(PointerEvent& event) override {
        if (handler) handler->onClicked(event);
    }
};
