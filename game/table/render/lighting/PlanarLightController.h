// Gives a table its baked light. So far it only keeps what it would bake from: the shaders work the lamp out
// themselves.
#pragma once
#include "game/table/render/lighting/PlanarElements.h"
#include "game/table/render/parts/TablePartType.h"

class Renderer;

class PlanarLightController : public Component {
public:
    static void describe(TypeDescription<PlanarLightController>& type);
    static PlanarLightController* findPlanarLightController();  // the table's, or none

    void setPlanarElements(PlanarElements elements) { planarElements = std::move(elements); }
    const PlanarElements& getPlanarElements() const { return planarElements; }
    void compileStaticLighting() {}
    void reset() { planarElements = {}; }
    void assignPlanarTextures(TablePartType, const std::vector<Ref<Renderer>>&, PlanarDynamicDir) {}
    void registerDynamicLight(const Ref<IPlanarLight>& light) { temporaryDynamicLights.push_back(light); }

    bool allowDynamicUpdate = true;

private:
    PlanarElements planarElements;
    std::vector<Ref<IPlanarLight>> temporaryDynamicLights;
};
