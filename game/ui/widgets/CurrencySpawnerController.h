// Lets icons of a currency fly from somewhere on the screen to the counter that it belongs to.
#pragma once
#include <optional>

#include "engine/async/Promise.h"
#include "engine/base/Event.h"
#include "engine/base/Ref.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Component.h"

class CurrencyClone;
class RectTransform;
class Text;

class CurrencySpawnerController : public Component {
public:
    static void describe(TypeDescription<CurrencySpawnerController>& type);
    static constexpr int cloneLimit = 50;

    // A single icon has no first hit. `onCloneHit` comes last, for every one.
    Event<> onSpawnSequenceBegin, onFirstCloneHit, onCloneHit, onFinalCloneHit;

    // Both replace icons that are still under way. The promise resolves a moment after the last arrival, and after
    // five seconds whatever has happened.
    Promise<> SetCurrencyValue(RectTransform* originRect, std::int64_t spawnClones);
    void UpdateCurrencyValue(RectTransform* originRect, std::int64_t spawnClones);
    // Before a spawn: the text climbs with each of its arrivals, and shows the exact sum with the last one.
    void initCurrencyTextUpdater(std::int64_t currencyValue, std::int64_t currentTotalCurrency, Text& currencyText);

    void cancelAnimation();  // the icons fly on, but count for nothing
    bool inProgress() const { return cloneMovesCompleted < clonesRequested; }
    int getClonesRequested() const { return clonesRequested; }
    RectTransform* OriginRect() const;

    void KillEmAll() { destroyClonesTween.kill(); }
    void DestroyCloneContainer();

protected:
    void onDisabled() override;

private:
    struct Gain {
        std::int64_t amount, before;
        Ref<Text> text;
    };

    void ActivateClones();
    void OnCloneMoveComplete();
    void showGain(bool isLast);

    Ref<CurrencyClone> currencyCloneTemplate;  // switched off, with its destination set
    float maxStartDelay = 0.5f, minDuration = 0.75f, maxDuration = 2, delayBeforeDestroy = 2;
    Ref<Object> cloneContainer;
    Tween destroyClonesTween;
    int clonesRequested = 0, cloneMovesCompleted = 0;
    std::optional<Gain> gain;
};
