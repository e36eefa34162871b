// Spares the processor while nothing moves: a picture at rest is drawn only a few times a second.
#pragma once
#include <cstddef>

class DrawPace {
public:
    static constexpr float restAfter = 0.2f, restingInterval = 0.1f;  // seconds

    bool shouldDraw(float secondsSinceLastFrame, float shortestInterval = 0) {
        unchangedFor += secondsSinceLastFrame;
        undrawnFor += secondsSinceLastFrame;
        return undrawnFor >= (unchangedFor < restAfter ? shortestInterval : restingInterval);
    }
    void onDrawn(std::size_t fingerprint) {
        if (fingerprint != lastFingerprint) wake();
        lastFingerprint = fingerprint;
        undrawnFor = 0;
    }
    void wake() { unchangedFor = 0; }

private:
    std::size_t lastFingerprint = 0;
    float unchangedFor = 0, undrawnFor = 0;
};
