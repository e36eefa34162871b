// Drawings and emoji in about the size in which they are seen, side by side on a shared texture: a screen full of them
// is crisp and takes one draw call. A full page is left to those who still show it, until `leaveFullPages`.
#pragma once
#include <cstdint>
#include <memory>

#include "engine/math/Rect.h"

class Font;
class Texture;
struct Sprite;

struct PlacedPicture {
    std::shared_ptr<Texture> texture;
    Rect uv;
};

// `pixels` is the length of the longer side on the screen. Large drawings and other pictures keep a texture of their
// own.
PlacedPicture placePicture(const Sprite& sprite, float pixels);
// No texture where the font has no picture.
PlacedPicture placeEmoji(Font& font, std::uint32_t glyph, float pixels);

// What is still shown of full pages moves to the newest one, so that they are freed.
void leaveFullPages();

constexpr float largestSharedPicture = 384;  // pixels
