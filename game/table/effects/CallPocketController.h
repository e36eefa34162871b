// The marker of a pocket that the player may call by a tap, or that has been called.
#pragma once
#include <functional>
#include <memory>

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

    CallPocketController& init(PocketListener& listener, PoolEngineManager& engine);
    int id() const { return pocketId; }
    // Takes taps exactly while there is a callback.
    void activate(bool active, OnSelected onSelected = {});
    bool takesTaps() const { return static_cast<bool>(onSelectedCb); }
    void animateOn(bool /*allowSFX*/) override { fadeTo(1); }
    void animateOff(bool /*playSFX*/) override { fadeTo(0); }
    void setGlow(bool glowOn) { targGlow = glowOn ? 1.f : 0.f; }
    void reset();
    // Where several markers lie under the finger, the one whose middle is nearest to it is meant.
    void onClicked(PointerEvent& event) override;

protected:
    void onFrame() override;

private:
    void fadeTo(float target) { targIntensity = isFadingIn = target; }
    void sendValues();
    void select();

    float fadeInRate = 2, fadeOutRate = 2;  // a second
    std::shared_ptr<AudioClip> onClickSFX;
    Ref<BlockPropertyController> block;
    Ref<CapsuleCollider> inputTriggerCollider;
    int pocketId = -1;
    Ref<PoolEngineManager> poolEngineManager;
    OnSelected onSelectedCb;
    float intensity = 0, targIntensity = 0, glow = 0, targGlow = 0, isFadingIn = 0;
};
