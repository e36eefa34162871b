// A mark of the preview on the cloth, such as the ring where the cue ball will meet its target.
#pragma once
#include <memory>

#include "engine/math/Vec.h"
#include "game/table/shot/BaseTableOverlay.h"

class Material;
class SpriteRenderer;
struct Sprite;

class SpriteRendererTableOverlay : public BaseTableOverlay {
public:
    static void describe(TypeDescription<SpriteRendererTableOverlay>& type);

    void setColor(Color color) override;
    void setLook(const std::shared_ptr<Material>& material, const std::shared_ptr<Sprite>& sprite);
    void setPosition(Vec3 position);  // on the cloth below it
    void lookTowardsPoint(Vec3 target);

private:
    SpriteRenderer& picture() const;
};
