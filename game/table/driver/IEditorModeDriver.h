// The driver of the layout editor.
#pragma once

class Object;
class PoolBall;

class IEditorModeDriver {
public:
    virtual ~IEditorModeDriver() = default;
    virtual void onItemClick(PoolBall* ball, Object* ring) = 0;  // one of them is null
    virtual void onBallStopDrag(PoolBall& ball) = 0;
};
