// The drawings inside texts: <sprite name="coins"> and <sprite=5> as the theme names them, or <sprite=art/cases/rare>.
#pragma once
#include "engine/canvas/text/ShapedText.h"

struct Sprite;

struct TextSprite {
    std::shared_ptr<Sprite> sprite;  // none for an unknown name
    bool isGrey = false;
};

TextSprite findTextSprite(std::string name);
std::optional<TextPicture> measureTextSprite(const std::string& name);
