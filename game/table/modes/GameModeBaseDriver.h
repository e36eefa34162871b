// The base of every game mode's driver: while it lives it is the current one.
#pragma once
#include "engine/scene/Component.h"

class GameModeBaseDriver : public Component {
public:
    static void describe(TypeDescription<GameModeBaseDriver>& type);
    virtual bool isOnLine() const { return false; }  // the opponent plays on another machine
    virtual void reset() {}
    virtual void quit() {}

protected:
    void onWake() override;
};
