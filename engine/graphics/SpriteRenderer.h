// Shows a sprite in the world, upright in the object's x-y plane.
#pragma once
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Sprite.h"

class SpriteRenderer : public Renderer {
public:
    static void describe(TypeDescription<SpriteRenderer>& type);

    std::shared_ptr<Sprite> sprite;
    Color color = Color::white();

    Bounds bounds() const override;
    void addDrawItems(std::vector<DrawItem>& items) override;

private:
    Rect area() const;  // in the object's units
    Mesh mesh{"Sprite"};
    PropertySet texture;
};
