/*
 * Moves a volume between 0 and 1 at a constant rate, one step for each syncUpdate, until it
 * reaches the end it was sent to.
 */
#include "game/table/render/parts/TableMasterVolume.h"

#include <algorithm>

#include "engine/async/Clock.h"

void TableMasterVolume::fadeOut(float seconds) { fade(FadeState::FadeOut, seconds); }
void TableMasterVolume::fadeIn(float seconds) { fade(FadeState::FadeIn, seconds); }

void TableMasterVolume::fade(FadeState towards, float seconds) {
    if (seconds > 0) {
        // The rate is for the full range: with 2 seconds it is 0.5 a second, so fading in from 0.5
        // takes only one second.
        fadeRate = 1 / seconds;
        state = towards;
    } else {
        volume = towards == FadeState::FadeIn ? 1.0f : 0.0f;
        state = FadeState::Hold;
    }
}

void TableMasterVolume::syncUpdate() {
    if (state == FadeState::Hold) return;
    const float target = state == FadeState::FadeIn ? 1.0f : 0.0f, step = gameClock().deltaTime() * fadeRate;
    volume = std::clamp(volume + (state == FadeState::FadeIn ? step : -step), 0.0f, 1.0f);
    if (volume == target) state = FadeState::Hold;
}
