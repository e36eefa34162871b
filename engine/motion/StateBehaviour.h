// Code that belongs to a state of an animator. Its fields are set in the controller's file; each animator has its own.
#pragma once
#include "engine/types/Described.h"

class Animator;

class StateBehaviour {
public:
    static void describe(TypeDescription<StateBehaviour>& type);
    virtual ~StateBehaviour() = default;

    // Before `entered`; for one that stands in a layer, when that begins.
    virtual void machineEntered(Animator&) {}
    virtual void entered(Animator&) {}
    virtual void updated(Animator&) {}  // in each later step
    virtual void exited(Animator&) {}
};
