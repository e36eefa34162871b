// Copies that appear for a moment: coins and trophies that fly from one element to another, and an effect that goes
// again by itself.
#pragma once
#include <functional>
#include <vector>

#include "engine/base/Event.h"
#include "engine/math/Curve.h"
#include "engine/scene/RectTransform.h"

class Template;

class UISpawnedObjectDestination : public Component {
public:
    static void describe(TypeDescription<UISpawnedObjectDestination>& type);
    Event<> hitEvents;
    void TargetHit() { hitEvents.raise(); }
};

// Disabling it ends the request, and the clones in flight are destroyed.
class UISpawnedObjectOrigin : public Component {
public:
    static void describe(TypeDescription<UISpawnedObjectOrigin>& type);
    int Clones = 1;
    Ref<RectTransform> cloneTemplate;  // copied under its own parent
    Ref<UISpawnedObjectDestination> cloneDestination;
    float spawnInterval = 0.1f, spawnCompleteDelay = 1, motionDuration = 0.5f;
    bool tweenSize = true, tweenAlpha = true, wiggle = true;
    float wiggleStrength = 30;  // degrees
    int wigglesPerSecond = 8;
    float startPositionSpread = 50, endPositionSpread = 0;  // units by which a clone strays at its start and its end
    float randomizeStartRotation = 0;
    Curve motionCurve = Curve::easeInOut(0, 0, 1, 1), alphaCurve = motionCurve;
    Event<> spawnEvents, deathEvents;  // for each clone
    Event<> spawnStartEvents,
        spawnCompleteEvents;  // after the first launch; `spawnCompleteDelay` after the last arrival

    using PostSpawnAction = std::function<void(Object& clone)>;
    void OnSpawnClones() { OnSpawnClones({}); }
    void OnSpawnClones(PostSpawnAction postSpawnAction);
    void setDestination(Ref<UISpawnedObjectDestination> destination) { cloneDestination = destination; }
    float SpawnInterval() const { return spawnInterval; }
    float DurationOfAnim() const { return motionDuration + spawnInterval * static_cast<float>(Clones - 1); }
    template<class T>
    T* GetTemplateScript() const {
        return cloneTemplate->getComponent<T>();
    }

protected:
    void onDisabled() override;

private:
    RectTransform& launch();
    void fly(RectTransform& clone);
    void arrive(RectTransform& clone);
    void completeLater();

    std::vector<Ref<RectTransform>> flying;
    int unlaunched = 0;
};

class TemplateInstantiator : public Component {
public:
    static void describe(TypeDescription<TemplateInstantiator>& type);
    std::shared_ptr<Template> source;  // `template` in templates
    Ref<Transform> target;             // its own unless set
    float destroyAfterSeconds = 1;     // 0: it stays
    Event<> onInstantiate, onInstanceDestroyed;

    void InstantiateTemplate();  // in place of the one before
    void DestroyInstantiatedTemplate();

protected:
    void onWake() override;
    void onDestroy() override { destroy(instantiatedTemplate.get()); }

private:
    Ref<Object> instantiatedTemplate;
};
