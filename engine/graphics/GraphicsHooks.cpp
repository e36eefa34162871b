#include "engine/graphics/GraphicsHooks.h"

#include "engine/async/Clock.h"
#include "engine/async/Frame.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/ParticleSystem.h"

void hookGraphics(Frame& frame) {
    frame.add(Phase::animators, "particles", [] {
        static const PropertyId time = propertyId("_Time");
        globalProperties().setFloat(time, static_cast<float>(gameClock().time()));
        for (Renderer* const renderer : Renderer::all())
            if (auto* const system = dynamic_cast<ParticleSystem*>(renderer); system && system->object().isActive())
                system->step(gameClock().deltaTime());
    });
    frame.add(Phase::draw, "cameras", drawCameras);
}
