/*
 * Registers the describable types of this folder, which are the components as well as materials
 * and textures, one call for each, and then adds the loaders for pictures. A further component
 * needs a line of its own here.
 */
#include "engine/graphics/Artwork.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/LineRenderer.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Projector.h"
#include "engine/graphics/ReflectionProbe.h"
#include "engine/graphics/SpriteRenderer.h"
#include "engine/graphics/Texture.h"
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
    addPictureLoaders();
}
