/*
 * Gives the projector a material of its own and writes the shadow's texture and positions into it.
 * The setters for these go through `material()`, which finds the projector and makes the copy on
 * first use, so they also work before `onWake`.
 */
#include "game/table/render/utils/ProjectorController.h"

#include "engine/types/TypeDescription.h"
#include "game/table/render/shaders/ShaderPropertyConstants.h"

void ProjectorController::describe(TypeDescription<ProjectorController>& type) {
    type.name("ProjectorController").base<Component>();
}

std::shared_ptr<Material> ProjectorController::material() {
    if (!projector) projector = getComponent<Projector>();
    if (!ownMaterial && projector && projector->material)
        projector->material = ownMaterial = projector->material->copy();
    // Null while there is no projector or it has no material; the setters then do nothing, and the
    // next call tries again.
    return ownMaterial;
}

void ProjectorController::setShadowTex(std::shared_ptr<Texture> texture) {
    static const PropertyId kShadowTex = propertyId("_ShadowTex");
    if (const auto own = material()) own->setTexture(kShadowTex, std::move(texture));
}
void ProjectorController::setPlace(PropertyId id, Vec3 position) {
    if (const auto own = material()) own->setVector(id, {position.x, position.y, position.z, 0});
}
void ProjectorController::setShadowSubjectTop(Vec3 position) {
    setPlace(ShaderPropertyConstants::kShadowProjectionSubjectTop, position);
}
void ProjectorController::setShadowSubjectBase(Vec3 position) {
    setPlace(ShaderPropertyConstants::kShadowProjectionSubject, position);
}
void ProjectorController::setShadowBallPos(Vec3 position) {
    setPlace(ShaderPropertyConstants::kShadowProjectionBallPos, position);
}
void ProjectorController::setOrthographicSize(float size) {
    if (projector) projector->orthographicSize = size;
}
