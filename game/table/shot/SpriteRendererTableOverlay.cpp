/*
 * Places, turns and colours a flat sprite on the cloth. Colour and sprite go to the renderer, the
 * material goes through the property block, and place and rotation go to the transform. Set the
 * position before the rotation, because the turn is worked out from where the mark lies now.
 */
#include "game/table/shot/SpriteRendererTableOverlay.h"

#include "engine/graphics/SpriteRenderer.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/maths/MathUtil.h"
#include "game/table/render/shaders/BlockPropertyController.h"

SpriteRenderer& SpriteRendererTableOverlay::picture() const { return static_cast<SpriteRenderer&>(*renderer); }

void SpriteRendererTableOverlay::setColor(Color color) { picture().color = color; }

void SpriteRendererTableOverlay::setLook(const std::shared_ptr<Material>& material,
                                         const std::shared_ptr<Sprite>& sprite) {
    // A null material or sprite keeps the present one, so either can be changed alone.
    if (material) block().setSharedMaterial(material);
    if (sprite) picture().sprite = sprite;
}

void SpriteRendererTableOverlay::setPosition(Vec3 position) { transform().setPosition(flatten(position)); }

// Sprites lie face down on the cloth; their right side looks at the target.
void SpriteRendererTableOverlay::lookTowardsPoint(Vec3 target) {
    const Vec3 way = flatten(target - transform().position());
    // A target straight above the mark gives no direction, so the old rotation stays.
    if (squaredLength(way) == 0) return;
    transform().setRotation(lookRotation(-Vec3::up(), angleAxis(-90, -Vec3::up()) * way));
}

void SpriteRendererTableOverlay::describe(TypeDescription<SpriteRendererTableOverlay>& type) {
    type.name("SpriteRendererTableOverlay").base<BaseTableOverlay>();
}
