#include "engine/graphics/Sprite.h"

std::shared_ptr<Sprite> Sprite::of(std::shared_ptr<Texture> texture) {
    auto sprite = std::make_shared<Sprite>();
    if (texture) {
        sprite->name = texture->name;
        sprite->rect = {0, 0, static_cast<float>(texture->width()), static_cast<float>(texture->height())};
    }
    sprite->texture = std::move(texture);
    return sprite;
}
