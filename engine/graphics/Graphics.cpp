/*
 * Registers the graphics components and a loader for pictures, and hooks particles and cameras
 * into the frame. The particle hook first sets _Time from the game clock and then moves the
 * particle systems; drawing has a phase of its own.
 */
#include "engine/graphics/Graphics.h"

#include "engine/async/Clock.h"
#include "engine/async/Frame.h"
#include "engine/base/Log.h"
#include "engine/base/TypeDescription.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Projector.h"
#include "engine/graphics/ReflectionProbe.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Resources.h"

void registerGraphicsTypes() {
    registerTypes<Camera, Light, LineRenderer, MeshRenderer, ParticleSystem, Projector, ReflectionProbe, SpriteRenderer,
                  Material, Texture>();
    addResourceLoader<Texture>(
        "", {".png", ".jpg"},
        [](const ResourceFile& file) {
            auto texture = std::make_shared<Texture>();
            const std::string bytes = file.read();
            // A file that can't be read as a picture is logged and becomes a single grey pixel, so
            // that whoever asked for the texture still gets one.
            if (!texture->loadImage({reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()})) {
                logError("This is no picture: " + file.file);
                texture->pixels() = {{128, 128, 128, 255}};
            }
            texture->name = file.path;
            return texture;
        },
        true);
}

void hookGraphics(Frame& frame) {
    frame.add(Phase::animators, "particles", [] {
        static const PropertyId time = propertyId("_Time");
        globalProperties().setFloat(time, static_cast<float>(gameClock().time()));
        // Systems on inactive objects are passed over, so their particles stand still.
        for (Renderer* const renderer : Renderer::all())
            if (auto* const system = dynamic_cast<ParticleSystem*>(renderer); system && system->object().isActive())
                system->step(gameClock().deltaTime());
    });
    frame.add(Phase::draw, "cameras", drawCameras);
}
