// What the preview draws on the cloth: it fades in while it should be seen and may be, and out otherwise.
#pragma once
#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class BlockPropertyController;
class Renderer;

class BaseTableOverlay : public Component {
public:
    static void describe(TypeDescription<BaseTableOverlay>& type);

    bool isFadedIn() const;
    bool hasFadeTarget() const { return fadeTarget && fadeOverride; }
    // Whether it should be seen, as its line says, and whether it may be, as whoever owns the lines says.
    void setFadeTarget(bool fadeOn, bool forceInstant = false);
    void setFadeOverride(bool fadeOn, bool forceInstant = false);
    virtual void setColor(Color color) = 0;
    BlockPropertyController& block() const { return *properties; }

protected:
    void onWake() override;
    void onFrame() override;
    Ref<Renderer> renderer;

private:
    void change(bool& value, bool fadeOn, bool forceInstant);
    void applyFade();
    Ref<BlockPropertyController> properties;
    float fadeRateUp = 2, fadeRateDown = 4;  // a second
    float fadeIntensity = 0;
    bool fadeTarget = false, fadeOverride = false;
};
