// Where the flat and the standing form of a pocket's marker are.
#pragma once
#include <vector>

#include "engine/scene/Component.h"

class PocketTextController;

class PocketEffectPlacements : public Component {
public:
    static void describe(TypeDescription<PocketEffectPlacements>& type);

    Ref<Transform> locator2D, locator3D;
    void copyFrom(const PocketEffectPlacements& other);
};

class IPocketEffectController {
public:
    virtual ~IPocketEffectController() = default;
    virtual PocketEffectPlacements* effectPlacements() const = 0;
};

// The markers of a whole table, in order of the pockets.
class PocketEffectLayout : public Component {
public:
    static void describe(TypeDescription<PocketEffectLayout>& type);

    std::vector<Ref<PocketTextController>> controllers;
    PocketEffectPlacements* getPlacementForPocket(int pocketIdx) const;  // null where there is none
};
