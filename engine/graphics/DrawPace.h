// Spares the processor while nothing moves: a picture at rest is drawn only a few times a second.
#pragma once

class DrawPace {
public:
    static constexpr float restAfter = 0.2f, restingInterval = 0.1f;  // seconds

    bool shouldDraw(float secondsSinceLastFrame, float shortestInterval = 0) {
        unchangedFor += secondsSinceLastFrame;
        undrawnFor += secondsSinceLastFrame;
        return undrawnFor >= (unchangedFor < restAfter ? shortestInterval : restingInterval);
    }
    void onDrawn(bool hasChanged) {
        if (hasChanged) wake();
        undrawnFor = 0;
    }
    void wake() { unchangedFor = 0; }

private:
    float unchangedFor = 0, undrawnFor = 0;
};
