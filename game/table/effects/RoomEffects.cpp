/*
 * Runs countdowns on the game clock that set off particle bursts and stray sounds in a room. The
 * burst controller turns its marks into fixed places on the first frame, then picks one ahead of
 * the current camera whenever its time is up. The sound controller only waits and plays. Both draw
 * a new random wait from their own range each time and share playAny for the sound.
 */
#include "game/table/effects/RoomEffects.h"

#include <algorithm>

#include "engine/async/Clock.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/PerRun.h"
#include "engine/base/Random.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/sound/SoundManager.h"
#include "game/table/effects/CameraUtils.h"

namespace {

PerRun<Random> randomLooks;  // the shared source's order is a rule of the game

// Without clips or a sound manager it returns before any random draw. The index relies on the
// integer range leaving out its upper end.
void playAny(const std::vector<std::shared_ptr<AudioClip>>& clips, float quietest, float loudest) {
    SoundManager* const sounds = SoundManager::instance();
    if (clips.empty() || !sounds) return;
    const int choice = randomLooks->range(0, static_cast<int>(clips.size()));
    sounds->playSfx(clips[static_cast<std::size_t>(choice)], 0, randomLooks->range(quietest, loudest));
}

}  // namespace

void WorldParticleBurstController::describe(TypeDescription<WorldParticleBurstController>& type) {
    type.name("WorldParticleBurstController")
        .base<Component>()
        .field("minTimeBetween", &WorldParticleBurstController::minTimeBetween)
        .field("maxTimeBetween", &WorldParticleBurstController::maxTimeBetween)
        .field("sfxClips", &WorldParticleBurstController::sfxClips)
        .field("burstPositions", &WorldParticleBurstController::burstPositions)
        .field("particles", &WorldParticleBurstController::particles)
        .operation("startBurst", &WorldParticleBurstController::startBurst);
}

void WorldParticleBurstController::wait() { tilNextBurst = randomLooks->range(minTimeBetween, maxTimeBetween); }

void WorldParticleBurstController::onFirstFrame() {
    wait();
    // Position and rotation are copied before the mark's object is destroyed, so burstPositions
    // must not be used after this loop and the places don't follow anything that moves later.
    for (const Ref<Transform>& mark : burstPositions) {
        places.push_back({mark->position(), mark->rotation()});
        destroy(&mark->object());
    }
}

void WorldParticleBurstController::onFrame() {
    tilNextBurst -= gameClock().deltaTime();
    if (tilNextBurst > 0) return;
    // The wait restarts before a place is chosen, so a turn without a camera or a fitting place is
    // skipped and not tried again on the next frame.
    wait();
    if (const int place = choosePlace(); place >= 0) startBurst(place);
}

int WorldParticleBurstController::choosePlace() const {
    const Transform* const camera = CameraUtils::getCurrentCameraTransform();
    if (!camera) return -1;
    std::vector<float> weights;
    float sum = 0;
    for (const Place& place : places) {
        // The distance along the view direction is squared, and places behind the camera count 0.
        // Places 1 and 2 units ahead weigh 1 and 4, so the farther one is chosen four times as
        // often.
        const float ahead = std::max(0.f, dot(place.position - camera->position(), camera->forward()));
        weights.push_back(ahead * ahead);
        sum += weights.back();
    }
    // Takes the weights off a random share of the sum until it is used up. With weights 1, 4, 0
    // and a draw of 3, 2 is left after the first and -2 after the second, so index 1 wins.
    float choice = randomLooks->range(0.f, sum);
    for (std::size_t i = 0; i < weights.size(); ++i) {
        choice -= weights[i];
        // The test for a positive weight keeps a draw of 0 from choosing a place behind the
        // camera.
        if (weights[i] > 0 && choice <= 0) return static_cast<int>(i);
    }
    // Reached when nothing lies ahead, and also if rounding leaves a small rest of the draw.
    return -1;
}

void WorldParticleBurstController::startBurst(int idx) {
    // An index out of range throws, and before the first frame every index is, because places is
    // still empty.
    const Place& place = places.at(static_cast<std::size_t>(idx));
    if (particles) {
        particles->transform().setPosition(place.position);
        particles->transform().setRotation(place.rotation);
        particles->play();
    }
    playAny(sfxClips, 0.6f, 0.7f);
}

void RandomEnvironmentSFX::describe(TypeDescription<RandomEnvironmentSFX>& type) {
    type.name("RandomEnvironmentSFX")
        .base<Component>()
        .field("clips", &RandomEnvironmentSFX::clips)
        .field("minTime", &RandomEnvironmentSFX::minTime)
        .field("maxTime", &RandomEnvironmentSFX::maxTime);
}

void RandomEnvironmentSFX::wait() { tilPlaySFX = randomLooks->range(minTime, maxTime); }

void RandomEnvironmentSFX::onFrame() {
    tilPlaySFX -= gameClock().deltaTime();
    if (tilPlaySFX >= 0) return;
    playAny(clips, 0.8f, 1);
    // The wait restarts even if playAny had nothing to play.
    wait();
}
