// The base of the teaching aids in a match's HUD, which is there before its table. They sleep at a table without a
// player who is logged in.
#pragma once
#include "engine/scene/Component.h"

class RuzuDuzuGameManager;

class TableAid : public Component {
protected:
    virtual void begin(RuzuDuzuGameManager& game) = 0;  // once, when the match has its rules
    virtual void onOwnTurn() {}
    void onFrame() override;

private:
    bool hasBegun = false;
};
