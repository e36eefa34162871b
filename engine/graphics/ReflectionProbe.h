// What glossy things around it mirror: a cube texture, handed to all renderers that are nearest to this probe as
// "_ReflectionCube" and "_ReflectionIntensity".
#pragma once
#include "engine/graphics/PropertySet.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/scene/Component.h"

class ReflectionProbe : public Component {
public:
    ReflectionProbe();
    ~ReflectionProbe() override;
    static void describe(TypeDescription<ReflectionProbe>& type);

    std::shared_ptr<Texture> texture;  // baked; may be a render target
    float intensity = 1;
    // Counted and nothing else: probes are baked.
    void renderProbe() { ++requestedRenders; }
    int requestedRenders = 0;

    // What the nearest active probe tells shaders, or none.
    static const PropertySet* valuesAt(Vec3 place);

private:
    PropertySet values;
};
