/*
 * Turns a sprite into a rectangle of two triangles and adds it as one draw item. Size and pivot
 * give a rectangle in object units, which serves both the bounds and the mesh corners. Mesh and
 * texture setting are kept between calls and touched only when their values differ.
 */
#include "engine/graphics/SpriteRenderer.h"

#include "engine/graphics/Shader.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

Rect SpriteRenderer::area() const {
    if (!sprite || sprite->pixelsPerUnit <= 0) return {};
    // 200 by 100 pixels at 100 per unit make 2 by 1 units; with the pivot at 0.5, 0.5 the
    // rectangle starts at -1, -0.5.
    const Vec2 size = sprite->rect.size() / sprite->pixelsPerUnit;
    return {-sprite->pivot.x * size.x, -sprite->pivot.y * size.y, size.x, size.y};
}

Bounds SpriteRenderer::bounds() const {
    const Rect place = area();
    return transformed({withZ(place.center(), 0), withZ(place.size() / 2, 0)}, transform().toWorld());
}

void SpriteRenderer::addDrawItems(std::vector<DrawItem>& items) {
    if (!sprite) return;
    static const PropertyId mainTexture = propertyId("_MainTex");
    // Static, so that the plain pointer put into the item below stays valid.
    static const auto usual = std::make_shared<Material>(findShader("Sprite"), "Sprite");
    const std::shared_ptr<Texture> picture = sprite->texture ? sprite->texture : Texture::plain("white");
    const Vec2 pixel = {1 / static_cast<float>(picture->width()), 1 / static_cast<float>(picture->height())};
    const Rect place = area();
    const Vec2 low = scale(sprite->rect.min(), pixel), high = scale(sprite->rect.max(), pixel);
    const std::vector<Vec3> corners = {{place.x, place.y, 0},
                                       {place.x, place.max().y, 0},
                                       {place.max().x, place.max().y, 0},
                                       {place.max().x, place.y, 0}};
    const std::vector<Vec2> uv = {low, {low.x, high.y}, high, {high.x, low.y}};
    const std::vector<Color32> colors(4, toColor32(color));
    // The sprite's fields are public and report no change, so the result is compared on each call.
    if (mesh.vertices != corners || mesh.uvs[0] != uv || mesh.colors != colors) {
        mesh.vertices = corners;
        mesh.uvs[0] = uv;
        mesh.colors = colors;
        mesh.triangles() = {0, 1, 2, 0, 2, 3};
        mesh.apply();
    }
    if (texture.getTexture(mainTexture) != picture) texture.setTexture(mainTexture, picture);
    DrawItem item = itemFor(mesh, 0, 0);
    if (!item.material) item.material = usual.get();
    // Points into this renderer, which must therefore outlive the item.
    item.partBlock = &texture;
    items.push_back(item);
}

void SpriteRenderer::describe(TypeDescription<SpriteRenderer>& type) {
    type.name("SpriteRenderer")
        .base<Renderer>()
        .field("sprite", &SpriteRenderer::sprite)
        .field("color", &SpriteRenderer::color);
}
