// The marker of a pocket that the player may call by a tap, or that has been called.
#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "game/table/effects/CustomInputEventHandler.h"
#include "game/table/effects/IGameplayRenderEffect.h"

class AudioClip;
class BlockPropertyController;
class CapsuleCollider;
class PocketListener;
class PoolEngineManager;

class CallPocketController : public CustomInputEventHandler, public IGameplayRenderEffect {
public:
    static void describe(TypeDescription<CallPocketController>& type);
    static constexpr float MAX_RAYCAST_DISTANCE = 5;
    using OnSelected = std::function<void(int pocketId)>;
    using Markers = std::vector<Ref<CallPocketController>>;

    // `controllers`: all markers of the table, this one too.
    CallPocketController& init(PocketListener& listener, PoolEngineManager* poolEngineManager, Markers controllers);
    int id() const { return pocketId; }
    // Takes taps exactly while there is a callback.
    void activate(bool active, OnSelected onSelected = {});
    void animateOn(bool allowSFX) override;
    void animateOff(bool playSFX) override;
    void setGlow(bool glowOn) { targGlow = glowOn ? 1.f : 0.f; }
    void reset();
    void onClicked(PointerEvent& event) override;

    // Each marker holds its siblings; for whoever makes them one after another.
    void setCallPocketControllers(Markers controllers) { callPocketControllers = std::move(controllers); }

protected:
    void onWake() override;
    void onFrame() override;

private:
    void sendValues();
    void select();

    float fadeInRate = 2, fadeOutRate = 2;  // a second
    std::shared_ptr<AudioClip> onClickSFX;
    Ref<BlockPropertyController> block;
    Ref<CapsuleCollider> inputTriggerCollider;
    int pocketId = -1;
    Markers callPocketControllers;
    Ref<PoolEngineManager> poolEngineManager;
    OnSelected onSelectedCb;
    float intensity = 0, targIntensity = 0, glow = 0, targGlow = 0, isFadingIn = 0;
};
