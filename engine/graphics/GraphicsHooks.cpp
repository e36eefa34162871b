/*
 * Sets the shaders' time and moves the particle systems in one hook, and draws the cameras in
 * another.
 */
#include "engine/graphics/GraphicsHooks.h"

#include <cmath>

#include "engine/async/Clock.h"
#include "engine/async/Frame.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/ParticleSystem.h"

void hookGraphics(Frame& frame) {
    frame.add(Phase::animators, "particles", [] {
        static const PropertyId time = propertyId("_Time"), slowTime = propertyId("_SlowTime");
        constexpr float slowSteps = 15;  // a second
        const auto now = static_cast<float>(gameClock().time());
        globalProperties().setFloat(time, now);
        // Rounds down to steps of 1/15 second: at 1.25 seconds, 18.75 steps become 18, which gives
        // 1.2. The value holds still between steps.
        globalProperties().setFloat(slowTime, std::floor(now * slowSteps) / slowSteps);
        for (Renderer* const renderer : Renderer::all())
            if (auto* const system = dynamic_cast<ParticleSystem*>(renderer); system && system->object().isActive())
                system->step(gameClock().deltaTime());
    });
    frame.add(Phase::draw, "cameras", drawCameras);
}
