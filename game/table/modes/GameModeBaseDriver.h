// The base of every game mode's driver: while it lives it is the current one.
#pragma once
#include "engine/scene/Component.h"

class GameModeBaseDriver : public Component {
public:
    static void describe(TypeDescription<GameModeBaseDriver>& type);
    // True for every head-to-head match, also against a bot: its shots are played when the match sends them back.
    virtual bool isOnLine() const { return false; }
    virtual void reset() {}
    virtual void quit() {}

protected:
    void onWake() override;
};
