// The icons of currencies, of locks, and of the features that the cue school opens. It stands in the UI scene.
#pragma once
#include <memory>

#include "engine/base/OrderedMap.h"
#include "game/core/startup/ComponentSingleton.h"
#include "game/features/cueschool/api/CueSchoolUnlock.h"
#include "game/online/models/ModelEnums.h"

struct Sprite;

class UISpriteManager : public ComponentSingleton<UISpriteManager> {
public:
    static void describe(TypeDescription<UISpriteManager>& type);

    std::shared_ptr<Sprite> lockedSprite() const;
    std::shared_ptr<Sprite> unlockedSprite() const;
    // None for those that have no icon.
    std::shared_ptr<Sprite> getSpriteByCurrencyType(CurrencyType currencyType) const;
    // A glow is the business of the template around it: both kinds are one drawing.
    std::shared_ptr<Sprite> getSpriteByCueSchoolUnlock(CueSchoolUnlock cueSchoolUnlock, bool glow = false) const;

private:
    std::shared_ptr<Sprite> spriteAt(const std::string* path) const;

    // Paths, so that the start draws none of them.
    std::string locked, unlocked;
    OrderedMap<CurrencyType, std::string> currencies;
    OrderedMap<CueSchoolUnlock, std::string> features;
    mutable OrderedMap<std::string, std::shared_ptr<Sprite>> loaded;
};
