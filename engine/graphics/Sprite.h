// A rectangle of a texture, with what is needed to show it in the world or on a canvas.
#pragma once
#include <memory>
#include <string>

#include "engine/graphics/Texture.h"
#include "engine/math/Rect.h"
#include "engine/math/Vec.h"
#include "engine/types/Described.h"

struct Sprite {
    static void describe(TypeDescription<Sprite>& type);

    std::string name;
    std::shared_ptr<Texture> texture;
    Rect rect;  // in pixels of the texture, from its lower left corner
    Vec2 pivot = {0.5f, 0.5f};
    float pixelsPerUnit = 100;
    Vec4 border;  // what keeps its size when the sprite is stretched: left, bottom, right, top, in pixels

    // The whole texture.
    static std::shared_ptr<Sprite> of(std::shared_ptr<Texture> texture);
};
