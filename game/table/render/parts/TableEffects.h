// The small effects that live inside the template of a table's part and play when its animator is asked to.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Quat.h"
#include "engine/motion/Animator.h"
#include "game/table/render/parts/TableComponentGroup.h"

class BatchSetObjectProperties;
class Camera;
class ClipPlayer;
struct MirrorData;
class ParticleSystem;
class PlanarDynamicLight;
class TableComponent;

// Each finds what it works on once, in its template.
class BaseTableEffect : public Component {
public:
    static void describe(TypeDescription<BaseTableEffect>& type);
    static TableComponent* getParentComponent(const Object& object);  // of the nearest ancestor that is tagged as one
    virtual void setupComponent() { parentComponent = getParentComponent(object()); }

protected:
    void onTemplateLoaded() override { setupComponent(); }
    Object* modelRoot() const;

    Ref<TableComponent> parentComponent;
};

// A preload shows one particle unseen, so that the first real burst doesn't have to wait for its shader.
class BaseTableParticleSystem : public BaseTableEffect {
public:
    static void describe(TypeDescription<BaseTableParticleSystem>& type);
    void triggerParticles();
    void preloadParticlesIfEnabled();

protected:
    void onFrame() override;
    virtual bool playsChildren() const { return false; }

    std::vector<Ref<ParticleSystem>> particles;

private:
    void setInPreload(bool preloads);
    bool allowPreload = false, isInPreload = false;
};

// The system on its own object.
class TableAnimatedParticleSystem : public BaseTableParticleSystem {
public:
    static void describe(TypeDescription<TableAnimatedParticleSystem>& type);
    void setupComponent() override;

protected:
    bool playsChildren() const override { return !forceSingleSystem; }

private:
    bool forceSingleSystem = false;
};

// All systems on and below its object.
class TableAnimatedParticleSystemGroup : public BaseTableParticleSystem {
public:
    static void describe(TypeDescription<TableAnimatedParticleSystemGroup>& type);
    void setupComponent() override;
};

// The light on its object is dark, but for one run of a curve.
class TableAnimatedPlanarLight : public BaseTableEffect {
public:
    static void describe(TypeDescription<TableAnimatedPlanarLight>& type);
    void setupComponent() override;
    void runAnimation();

protected:
    void onFrame() override;

private:
    float advance(float seconds);

    Curve lightIntensity;
    float animDelay = 0, animDuration = 1;
    Ref<PlanarDynamicLight> lightSource;

    bool animOn = false;
    float animDelayLeft = 0, animTime = 0;
};

class TableAnimationComponent : public BaseTableEffect {
public:
    static void describe(TypeDescription<TableAnimationComponent>& type);
    void setupComponent() override;
    void execute() { setTrigger(trigger); }
    void setTrigger(Parameter parameter);

private:
    std::string trigger;
    Ref<Animator> animator;
};

// Lets the cloth mirror.
class AnimatedFelt : public BaseTableEffect {
public:
    static void describe(TypeDescription<AnimatedFelt>& type);

protected:
    void onWake() override;

private:
    bool hasMirror = false;
    std::shared_ptr<MirrorData> mirrorData;
    float mirrorOffset = 0.34f;
};

// Fades its part while that stands in the way of a camera at the table. It is as wide as its object's scale.
class CameraInvisibilityTrigger : public BaseTableEffect {
public:
    static void describe(TypeDescription<CameraInvisibilityTrigger>& type);
    static bool isCameraBlocked(const Camera& camera, Vec3 place, float radius, bool isActionCamera);
    static float getFrustumWidth(const Camera& camera, float distance);
    void setupComponent() override;

protected:
    void onWake() override;
    void onFrame() override;

private:
    float radius = 1;
    bool cameraIsBlocked = false;
};

// Keeps its object on a node of the part's model, as the two stood to each other at first.
class FollowFBXParent : public BaseTableEffect {
public:
    static void describe(TypeDescription<FollowFBXParent>& type);
    void attachToTarget();
    void attachToTarget(Transform& node);

protected:
    void onWake() override { attachToTarget(); }
    void onLate() override;

private:
    std::string targetName;
    bool destroyIfTargetDestroyed = false;
    Ref<BatchSetObjectProperties> batch;

    Ref<Transform> target;
    bool wasAttached = false;
    Vec3 relativePos;
    Quat relativeRot;
};

// A show of some seconds: clips, effects, and objects that are seen only meanwhile.
struct TableAnimationSet {
    static void describe(TypeDescription<TableAnimationSet>& type);
    float animationTime = 3;
    std::vector<Ref<Object>> hideWhenNotAnimating;
    std::vector<Ref<ClipPlayer>> legacyAnimators;
    std::vector<Ref<Component>> effectControllers;

    void init() { setHidden(true); }
    void startAnimation();
    void endAnimation();
    bool isInAnimation() const { return inAnimation; }
    void update(float seconds);
    void setHidden(bool isHidden);

private:
    bool inAnimation = false;
    float animationTimeLeft = 0;
};

// The show that the pockets of a group play together.
class TableGroupAnimation : public Component, public ITableGroupAnimation {
public:
    static void describe(TypeDescription<TableGroupAnimation>& type);
    bool isAnimating() const override { return animSet.isInAnimation(); }
    void startAnimation() override { animSet.startAnimation(); }
    void endAnimation() { animSet.endAnimation(); }
    void setRefProbe(Transform* probe) override;

protected:
    void onWake() override { animSet.init(); }
    void onFrame() override;

private:
    TableAnimationSet animSet;
};
