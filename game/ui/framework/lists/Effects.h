// Small components that each animate or decorate one element.
#pragma once
#include <vector>

#include "engine/motion/Sequence.h"
#include "engine/scene/RectTransform.h"
#include "game/ui/toolkit/AnimatorParameterSetter.h"
#include "game/ui/toolkit/RawImageAnimators.h"

class Camera;
class Material;
class Texture;
struct Sprite;

// Leads a colour through a list, by itself or step by step.
class ColorCycle : public Component {
public:
    static void describe(TypeDescription<ColorCycle>& type);
    Ref<Graphic> cycleTarget;  // that of its object unless set
    float colorChangeInterval = 1;
    Color defaultColor;
    std::vector<Color> colors;

    void startAutoCycle();  // with the colour that is next
    void stopAutoCycle();   // back to the default
    void nextColor();
    void setDefaultColor(Color color);
    bool isCycling() const { return autoCycleSequence.isActive(); }
    void cleanup() { killTweensOf(*this); }

private:
    Tween fadeTo(Color color, float seconds);
    Sequence autoCycleSequence;
    int currentColorIndex = 0;
};

// Keeps the canvas group on its object invisible until a view of its layer has been shown, and again when one hides.
class FadeOnShow : public Component {
public:
    static void describe(TypeDescription<FadeOnShow>& type);

protected:
    void onFirstFrame() override;

private:
    Tween canvasTween;
};

class RectSpinner : public Component {
public:
    static void describe(TypeDescription<RectSpinner>& type);
    float rotationsPerMinute = 10;  // with the clock

protected:
    void onFrame() override;
};

// The base of the two that show frames in turn.
class FlipBook : public Component {
public:
    static void describe(TypeDescription<FlipBook>& type);
    bool loop = false;  // else the last frame holds
    float frameSeconds = 1;

protected:
    std::optional<std::size_t> advance(std::size_t frameCount);  // the frame to show; none without frames or a time

private:
    std::size_t frame = 0;
    float deltaTime = 0;
};

class SpriteAnimator : public FlipBook {
public:
    static void describe(TypeDescription<SpriteAnimator>& type);
    std::vector<std::shared_ptr<Sprite>> sprites;

protected:
    void onFrame() override;
};

enum class TextureAnimationType { ANIMATE_SCALE, ANIMATE_TEXTURES };

// Lets the main texture of the meshes on and below its object wander sideways, or flips it.
class TextureAnimator : public FlipBook {
public:
    static void describe(TypeDescription<TextureAnimator>& type);
    TextureAnimationType animationType = TextureAnimationType::ANIMATE_SCALE;
    std::vector<std::shared_ptr<Texture>> textures;

protected:
    void onWake() override;
    void onFrame() override;

private:
    void wander(std::shared_ptr<Material> material);
    std::vector<std::shared_ptr<Material>> materials;
};

// Shows the image on its object in grey while `EnableEffect` is set.
class GrayscaleEffect : public Component {
public:
    static void describe(TypeDescription<GrayscaleEffect>& type);
    bool EnableEffect = false;
    Color tint;

protected:
    void onFrame() override;

private:
    bool isApplied = false;
};

// Stretches its element, which points up, between two of its siblings.
class LineBetweenSprites : public Component {
public:
    static void describe(TypeDescription<LineBetweenSprites>& type);
    Ref<RectTransform> rect1, rect2;
    void SetPos(Vec2 start, Vec2 end);

protected:
    void onFrame() override;
};

// The same between two objects of the world, as long as the main camera sees it.
class LineBetweenTransforms : public Component {
public:
    static void describe(TypeDescription<LineBetweenTransforms>& type);
    Ref<RectTransform> lineRect;
    Ref<Transform> trans1, trans2;
    void setPositions(const Camera& camera, Vec3 start, Vec3 end);

protected:
    void onFrame() override;
};

class ZeroRotation : public Component {
public:
    static void describe(TypeDescription<ZeroRotation>& type);

protected:
    void onFrame() override;
};

// Undoes each turn of a parent.
class RestoreOriginRotations : public Component {
public:
    static void describe(TypeDescription<RestoreOriginRotations>& type);
    Ref<Transform> parent;

protected:
    void onFirstFrame() override;
    void onFrame() override;

private:
    Quat lastParentRotation;
};

class ValueToAnimatorFloat : public AnimatorParameterBase {
public:
    static void describe(TypeDescription<ValueToAnimatorFloat>& type);
    std::string floatName;
    bool normalize = false;
    float maxValue = 0;
    void setData(float value);

private:
    float lastValue = 0;
};

// Shows the back of a card that is turned by more than 90 degrees.
class CardBackDisplay : public Component {
public:
    static void describe(TypeDescription<CardBackDisplay>& type);
    Ref<Object> cardFront, cardBack;

protected:
    void onFrame() override;
};

// The animator that takes a slot in the UI manager's pool. With `forceAnimatedShader` and a handling that allows it,
// its picture then moves without its mesh being built again.
class PooledRawImageUVAnimator : public RawImageUVAnimator {
public:
    static void describe(TypeDescription<PooledRawImageUVAnimator>& type);

protected:
    void tryRegister() override;
    void onDestroy() override;
};
