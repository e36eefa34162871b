// Small components that place, turn or size a rectangle after other objects.
#pragma once
#include <optional>
#include <vector>

#include "engine/canvas/PointerEvents.h"
#include "engine/scene/RectTransform.h"

class ParticleSystem;
class Toggle;

class AlignToCamera : public Component {
public:
    static void describe(TypeDescription<AlignToCamera>& type);
    bool AlignToCam = true;  // looks where the camera looks, else at it
    Ref<Transform> cameraTransform;

protected:
    void onLate() override;
};

class AlignToTarget : public Component {
public:
    static void describe(TypeDescription<AlignToTarget>& type);
    Ref<Transform> targetTransform;

protected:
    void onLate() override;
};

// The base of the two that set their own anchors and offsets.
class AnchorSetter : public Component {
public:
    static void describe(TypeDescription<AnchorSetter>& type);
    Vec2 min, max{1, 1};
    float left = 0, right = 0, top = 0, bottom = 0;

protected:
    void apply(Vec2 offsetMax);
};

// `right` and `top` count outwards.
class AnchorOnAwake : public AnchorSetter {
public:
    static void describe(TypeDescription<AnchorOnAwake>& type);

protected:
    void onWake() override { apply({right, top}); }
};

// All four count inwards.
class AnchorOnEnable : public AnchorSetter {
public:
    static void describe(TypeDescription<AnchorOnEnable>& type);
    void UpdateAnchoring(float minX, float minY, float maxX, float maxY);
    void UpdatePadding(float toLeft, float toRight, float toTop, float toBottom);

protected:
    void onEnabled() override { apply({-right, -top}); }
};

// The base of the two whose pointer, which points up, turns to a target and may stretch to it.
class RectPointer : public Component {
public:
    static void describe(TypeDescription<RectPointer>& type);
    Ref<RectTransform> targetRect;
    Ref<RectTransform> pointerRect;  // its own unless set
    bool stretch = false;
    int padding = 0;  // left free before the target

protected:
    void onWake() override;
    void stretchOver(float distance) const;
};

class RectLookAtTarget : public RectPointer {
public:
    static void describe(TypeDescription<RectLookAtTarget>& type);
    bool lookAt = true;

protected:
    void onLate() override;
};

// For a target anywhere in the tree; it looks at intervals.
class RectLookAtWorldPosition : public RectPointer {
public:
    static void describe(TypeDescription<RectLookAtWorldPosition>& type);
    float updateRate = 0.02f;
    void UpdateNow();

protected:
    void onEnabled() override;
    void onDisabled() override { cancelInvokes(); }
};

class RectOverlapTarget : public Component {
public:
    static void describe(TypeDescription<RectOverlapTarget>& type);
};

// Tells in every frame whether it overlaps the nearest `RectOverlapTarget` above it, or else `targetRect`.
class RectOverlapEvent : public Component {
public:
    static void describe(TypeDescription<RectOverlapEvent>& type);
    Ref<RectTransform> targetRect;
    Ref<Toggle> toggle;
    Event<> onOverlapTrue, onOverlapFalse;

protected:
    void onWake() override;
    void onFrame() override;
};

// Followers stand where the leader is seen, and have its size.
class MatchRectPosition : public Component {
public:
    static void describe(TypeDescription<MatchRectPosition>& type);
    Ref<RectTransform> leaderRect;
    std::vector<Ref<RectTransform>> followerRects;
    void SetLeaderRect(Ref<RectTransform> leader) { leaderRect = leader; }
    void SetFollowerRectsActive(bool state);

protected:
    void onFrame() override;
};

// Moves a target to where its element is pressed.
class SnapToPointerLocation : public Component,
                              public PointerDownHandler,
                              public PointerUpHandler,
                              public PointerClickHandler {
public:
    static void describe(TypeDescription<SnapToPointerLocation>& type);
    bool disableOnClick = false;
    Ref<Transform> targetTransform;
    Event<> pointerDown, pointerUp, pointerClick;

    void onPointerDown(PointerEvent& event) override;
    void onPointerUp(PointerEvent&) override { pointerUp.raise(); }
    void onPointerClick(PointerEvent& event) override;
};

// Keeps a child upright while its parent turns.
class OpposeParentZRotation : public Component {
public:
    static void describe(TypeDescription<OpposeParentZRotation>& type);
    Ref<RectTransform> parentRect, childRect;

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    Vec3 followerRotation, previousParentRotation;
};

// Gives an emitter that is a box or a circle the size of a rectangle.
class RectSizeToParticleSystem : public Component {
public:
    static void describe(TypeDescription<RectSizeToParticleSystem>& type);
    Ref<RectTransform> rectTransform;  // those of its object unless set
    Ref<ParticleSystem> particles;
    bool runConstantly = false;
    void SetEmitterShapeSize();

protected:
    void onEnabled() override;
    void onFrame() override;

private:
    Vec2 previousSize;
};
