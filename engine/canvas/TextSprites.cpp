/*
 * Turns the name of a drawing in a text into a sprite, kept for later calls, and into the room it
 * takes in its line.
 */
#include "engine/canvas/TextSprites.h"

#include <map>

#include "engine/base/PerRun.h"
#include "engine/canvas/Theme.h"
#include "engine/graphics/Sprite.h"
#include "engine/scene/Resources.h"

static PerRun<std::map<std::string, std::shared_ptr<Sprite>>> held;

TextSprite findTextSprite(std::string name) {
    constexpr std::string_view greyMark = "_disabled";
    const bool isGrey = name.ends_with(greyMark);
    if (isGrey) name.resize(name.size() - greyMark.size());
    if (const auto known = held->find(name); known != held->end()) return {known->second, isGrey};
    const std::string* const path = name.starts_with("art/") ? &name : theme().sprites.find(name);
    const std::shared_ptr<Sprite> sprite = path ? resources().load<Sprite>(*path) : nullptr;
    // Only a sprite that was found is held, so an unknown name is looked up again at the next
    // call.
    if (sprite) held->emplace(name, sprite);
    return {sprite, isGrey};
}

std::optional<TextPicture> measureTextSprite(const std::string& name) {
    const std::shared_ptr<Sprite> sprite = findTextSprite(name).sprite;
    if (!sprite) return {};
    constexpr float height = 1.3f, base = -0.28f;
    // A drawing of 200 by 100 becomes 1.3 * 200 / 100 = 2.6 wide at the fixed height of 1.3.
    return TextPicture{height * sprite->rect.width / sprite->rect.height, height, base};
}
