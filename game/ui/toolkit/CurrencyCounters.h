// A balance that counts up while icons fly into it.
#pragma once
#include <optional>
#include <vector>

#include "engine/async/Task.h"
#include "engine/base/Event.h"
#include "engine/motion/Tween.h"
#include "engine/scene/RectTransform.h"

class CanvasGroup;

// One icon. Enabling it starts a flight along a bent path; at its end it is invisible and disables itself.
class CurrencyClone : public Component {
public:
    static void describe(TypeDescription<CurrencyClone>& type);
    Ease motionEase = Ease::InSine;
    float maxStartDelay = 0.5f, minDuration = 0.75f, maxDuration = 2, delayBeforeVisible = 0.1f;
    float fadeInPercent = 0.1f, fadeOutPercent = 0.05f;  // shares of the flight
    int strayFromPathDistance = 300;
    float rotationLimit = 80, scalePunchLimit = 1;
    Ref<RectTransform> originRect, destinationRect;
    Ref<RectTransform> movingRect;  // its own unless set, like the next
    Ref<CanvasGroup> canvasGroup;
    Event<> onCloneMoveBegin, onCloneMoveComplete;

    // Also for a flight that still waits for its start.
    void UpdateDurationSettings(float runtimeStartDelay, float runtimeMinDuration, float runtimeMaxDuration);
    void Initialize();  // invisible, over the origin and of its size
    void PlayTweens();  // without waiting
    void KillEmAll() { killTweensOf(*this); }

protected:
    void onWake() override;
    void onEnabled() override;
    void onDisabled() override;

private:
    Vec2 firstSize() const;
    Vec3 placeOver(const Ref<RectTransform>& target) const;
    void fly(float seconds);
    void wobble(float seconds);
    void fade(float seconds);
    Tween startDelayTween;
};

class CurrencyUpdateManager : public Component {
public:
    static void describe(TypeDescription<CurrencyUpdateManager>& type);
    static constexpr int CLONE_LIMIT = 50;

    Ref<CurrencyClone> currencyCloneTemplate;  // none: it only counts
    float maxStartDelay = 0.5f, minDuration = 0.75f, maxDuration = 2;
    Event<> onSpawnSequenceBegin, onFirstCloneHit, onCloneHit, onFinalCloneHit;
    Event<double> onValueChanged;
    double currentValue = 0;  // what is shown

    // A gain flies in as one icon a unit, up to the limit. Ends with the last one's arrival; it is cancelled by the
    // next update, and when the counter is disabled.
    Task<> UpdateCurrencyValue(double newValue, bool tweenToNewValue, bool spawnClones);
    void UpdateLabelValue(double newValue);
    void setOriginRect(RectTransform* origin);
    void KillEmAll() { labelValueTween.kill(); }

protected:
    void onWake() override;
    void onEnabled() override { onValueChanged.raise(currentValue); }
    void onDisabled() override;

private:
    void cancelUpdate();
    void ActivateClones(int count);
    void OnCloneMoveComplete();
    void TweenToNewLabelValue();

    double tweenToValue = 0;
    std::vector<Ref<CurrencyClone>> cloneList;  // those that are still to arrive
    bool clonesAlreadyActive = false;
    Tween labelValueTween;
    std::optional<CompletionSource<>> tweenCompletionSource;
};
