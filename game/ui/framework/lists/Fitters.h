// Fits the interface into the band of shapes that it is laid out for, and single elements to that fit or to each other.
#pragma once
#include <optional>

#include "engine/canvas/Layout.h"
#include "game/ui/toolkit/UIComponentDisabler.h"

// On a rectangle that fills its parent. Narrower than the band it is widened and scaled down; wider, it becomes a
// centred column. It fits again when the window is resized.
class ScaleToFitAspect : public Component {
public:
    static void describe(TypeDescription<ScaleToFitAspect>& type);
    float minAspect = 0.5625f, maxAspect = 0.75f;
    Vec3 getScale() const { return scale; }
    float getSizeDiff() const { return sizeDiff; }  // the height or width that is left free

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    void fit();
    Vec3 scale = Vec3::one();
    float sizeDiff = 0;
    Vec2 ownSizeDelta, knownScreen, knownRoom;
};

// The base of what follows the nearest `ScaleToFitAspect` above it, once it has a size and whenever the fit changes.
class AspectFollower : public Component {
protected:
    virtual void follow(RectTransform& rect, float canvasScale, float sizeDiff) = 0;
    void onFrame() override;

private:
    std::optional<Vec2> ownSizeDelta, appliedFit;
};

// Undoes the fit's scale in one length, or applies it once more; in a wide window it takes the spare width.
class OffsetAspectScale : public AspectFollower, public IDisableUIWhenInvisible {
public:
    static void describe(TypeDescription<OffsetAspectScale>& type);
    Axis axis = Axis::horizontal;
    bool reApplyScale = false;

protected:
    void follow(RectTransform& rect, float canvasScale, float sizeDiff) override;
};

// Grows by half of the spare height.
class StretchAspectOffset : public AspectFollower {
public:
    static void describe(TypeDescription<StretchAspectOffset>& type);

protected:
    void follow(RectTransform& rect, float canvasScale, float sizeDiff) override;
};

// Scales an element by how much of its preferred width or height a layout has given it.
class ScaleToMaintainAspect : public Component {
public:
    static void describe(TypeDescription<ScaleToMaintainAspect>& type);
    AspectMode aspectMode = AspectMode::None;
    bool clampScale = false;
    float minScale = 0, maxScale = 1;
    bool setPrefferedSize = true;  // the other preferred length follows

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    Ref<LayoutElement> layoutElement;
    Vec2 originalPreferredSize;
};

// Shrinks an element to its parent's width.
class ScaleToFitParent : public Component {
public:
    static void describe(TypeDescription<ScaleToFitParent>& type);
    float padding = 0, minScale = 0, maxScale = 1, minWidth = 1244;
    void applyScale();
    Vec3 getScale() const { return scale; }
    float getSizeDiff() const { return sizeDiff; }

protected:
    void onFrame() override { applyScale(); }

private:
    Vec3 scale = Vec3::one();
    float sizeDiff = 0;
};

// The base of two ways to pin edges to other elements. An edge without a source stays.
class EdgeSync : public Component {
public:
    static void describe(TypeDescription<EdgeSync>& type);
    Ref<RectTransform> topPositionSync, bottomPositionSync, leftPositionSync, rightPositionSync;
    Padding offsets;
};

// By the sources' offsets from their anchors.
class SyncAnchors : public EdgeSync {
public:
    static void describe(TypeDescription<SyncAnchors>& type);

protected:
    void onFrame() override;
};

// By the sources' upper right corners.
class SyncSize : public EdgeSync {
public:
    static void describe(TypeDescription<SyncSize>& type);
    Ref<RectTransform> screenRect;  // in which corners are compared; its parent unless set
    Vec3 getTargetPosition(const RectTransform& targetRect) const;

protected:
    void onFrame() override;
};
