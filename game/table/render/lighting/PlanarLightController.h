// Gives a table its baked light: the table loader hands over what the parts bring along, has it baked once, and then
// lets every renderer of the table know where on which picture it finds itself.
#pragma once
#include "game/table/render/lighting/PlanarLightRenderer.h"
#include "game/table/render/parts/TablePartType.h"

class Renderer;

class PlanarLightController : public Component {
public:
    static void describe(TypeDescription<PlanarLightController>& type);
    static PlanarLightController* findPlanarLightController();  // the table's, or none

    void setPlanarElements(PlanarElements elements);
    void compileStaticLighting();
    void reset();
    void resetLighting(PlanarLightRenderer::PlanarResetFeature feature);
    void assignPlanarTextures(TablePartType compType, const std::vector<Ref<Renderer>>& renderers,
                              PlanarDynamicDir dir);
    void registerDynamicLight(const Ref<IPlanarLight>& light);
    // What the shaders of a part are told to find themselves on its picture.
    static PropertySet planarValues(TablePartType compType, PlanarDynamicDir dir);

    // Shows the pictures to whoever inspects them.
    void showPlanarViews(bool show);

    bool allowDynamicUpdate = true;

protected:
    void onWake() override;

private:
    bool isRequired() const;
    Ref<PlanarLightRenderer> planarRenderer;  // made beside it unless there is one
    Ref<Object> planarViews;
};
