/*
 * Makes a sprite that covers a whole texture, and registers the sprite's fields under the names by
 * which they are described.
 */
#include "engine/graphics/Sprite.h"

#include "engine/types/TypeDescription.h"

std::shared_ptr<Sprite> Sprite::of(std::shared_ptr<Texture> texture) {
    auto sprite = std::make_shared<Sprite>();
    if (texture) {
        sprite->name = texture->name;
        sprite->rect = {0, 0, static_cast<float>(texture->width()), static_cast<float>(texture->height())};
    }
    // Moved last, because the name and size are read through it above; without a texture both keep
    // their defaults.
    sprite->texture = std::move(texture);
    return sprite;
}

void Sprite::describe(TypeDescription<Sprite>& type) {
    type.name("Sprite")
        .field("name", &Sprite::name)
        .field("texture", &Sprite::texture)
        .field("rect", &Sprite::rect)
        .field("pivot", &Sprite::pivot)
        .field("pixelsPerUnit", &Sprite::pixelsPerUnit)
        .field("border", &Sprite::border);
}
