// Throws a material on everything in a box in front of it, like a slide on a wall. Its shader finds "_Projection",
// which turns places in the world into places on the slide, from 0 to 1, with the depth as z.
#pragma once
#include "engine/graphics/Drawing.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

class Projector : public Component {
public:
    Projector();
    ~Projector() override;
    static void describe(TypeDescription<Projector>& type);

    std::shared_ptr<Material> material;
    float orthographicSize = 1;  // half the height
    float aspect = 1;
    float nearClip = 0.01f, farClip = 10;
    LayerMask ignoredLayers = 0;

    // Draws what the projectors hit once more, with their materials.
    static void addDrawItems(std::vector<DrawItem>& items);

private:
    PropertySet values;
};
