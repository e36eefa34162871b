// What stands at a pocket: the points that it is worth, or a red mark while it is closed. It steps aside while the
// camera is right above it.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "game/table/effects/IGameplayRenderEffect.h"
#include "game/table/effects/PocketEffectPlacements.h"

class Animator;
class PocketFloatingVisualController;
class PocketListener;
struct Sprite;
class WorldUICameraFadeTrigger;

class PocketTextController : public Component, public IGameplayRenderEffect, public IPocketEffectController {
public:
    static void describe(TypeDescription<PocketTextController>& type);

    Ref<PocketListener> pocketListener;
    PocketTextController& init(PocketListener& listener);
    void setPocketData(PocketListener& listener);

    void initializePocketPoints(int points);
    void updatePocketPoints(int points);  // with the animation of a change
    void setPocketSprites(const std::shared_ptr<Sprite>& sprite);
    virtual void reset();

    void isRed(bool value);
    bool isInRed() const;
    void disableText(bool value);
    void enableTextController(bool enable);  // hides the points alone; the red mark stays
    void highLight(bool turnRed, bool enable);
    PocketTextController& highLightWithBonusText(bool highLight);
    void enableText(bool allowSFX);
    void setEnable(bool enable);

    void animate(bool on, bool playSFX) { on ? animateOn(playSFX) : animateOff(playSFX); }
    void animateOn(bool allowSFX) override;
    void animateOff(bool playSFX) override;
    PocketEffectPlacements* effectPlacements() const override { return placements.get(); }

protected:
    void onWake() override;
    void onFrame() override;
    void refresh();  // replays the animation of the points

private:
    void getCameraType();
    void setAnimatedOnOffValue();
    void setLayer(const std::string& name, bool on);

    std::string animOnProp = "on", animRefreshProp = "refresh", animIs3DProp = "3D";
    std::string animLayerRed = "Red", animLayerHideText = "HideText";
    std::vector<Ref<PocketFloatingVisualController>> scoreControllers;
    Ref<Animator> animator;
    Ref<PocketEffectPlacements> placements;
    Ref<WorldUICameraFadeTrigger> fadeTrigger;
    bool animatorRequestOn = false, fadeTriggerAllowsOn = true, animatorSentOn = false, is3DCamera = false;
};
