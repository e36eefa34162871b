/*
 * Hands out icons for locks, currencies and cue school features from the paths set in the
 * component's fields. Every getter finds a path and passes it to spriteAt, which loads the sprite
 * at its first use and keeps it for later calls.
 */
#include "game/ui/widgets/UISpriteManager.h"

#include "engine/graphics/Sprite.h"
#include "engine/scene/Resources.h"
#include "engine/types/TypeDescription.h"

void UISpriteManager::describe(TypeDescription<UISpriteManager>& type) {
    type.name("UISpriteManager")
        .base<Component>()
        .field("locked", &UISpriteManager::locked)
        .field("unlocked", &UISpriteManager::unlocked)
        .field("currencies", &UISpriteManager::currencies)
        .field("features", &UISpriteManager::features);
}

std::shared_ptr<Sprite> UISpriteManager::lockedSprite() const { return spriteAt(&locked); }
std::shared_ptr<Sprite> UISpriteManager::unlockedSprite() const { return spriteAt(&unlocked); }

std::shared_ptr<Sprite> UISpriteManager::getSpriteByCurrencyType(CurrencyType currencyType) const {
    // A currency that isn't listed gives a null path, which spriteAt answers with a null sprite.
    return spriteAt(currencies.find(currencyType));
}

std::shared_ptr<Sprite> UISpriteManager::getSpriteByCueSchoolUnlock(CueSchoolUnlock cueSchoolUnlock, bool) const {
    return spriteAt(features.find(cueSchoolUnlock));
}

std::shared_ptr<Sprite> UISpriteManager::spriteAt(const std::string* path) const {
    if (!path) return nullptr;
    // The test is for the key and not for the sprite, so a null result would be kept too and not
    // loaded again.
    if (!loaded.contains(*path)) loaded.set(*path, resources().load<Sprite>(*path));
    return *loaded.find(*path);
}
