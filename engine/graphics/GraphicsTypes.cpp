#include "engine/base/Log.h"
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
#include "engine/types/TypeDescription.h"

void registerGraphicsTypes() {
    registerType<Camera>();
    registerType<Light>();
    registerType<LineRenderer>();
    registerType<MeshRenderer>();
    registerType<ParticleSystem>();
    registerType<Projector>();
    registerType<ReflectionProbe>();
    registerType<SpriteRenderer>();
    registerType<Material>();
    registerType<Texture>();
    addResourceLoader<Texture>(
        "", {".png", ".jpg"},
        [](const ResourceFile& file) {
            auto texture = std::make_shared<Texture>();
            const std::string bytes = file.read();
            if (!texture->loadImage({reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()})) {
                logError("This is no picture: " + file.file);
                texture->pixels() = {{128, 128, 128, 255}};
            }
            texture->name = file.path;
            return texture;
        },
        true);
}
