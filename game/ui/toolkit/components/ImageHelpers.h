// Small components that keep pictures in step with something else, and that drive particle systems from events.
#pragma once
#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/RectTransform.h"

class AspectRatioFitter;
class Graphic;
class Image;
class ParticleSystem;
struct Sprite;

// Fills the left or the right image by how far a transform is turned about z: wholly at 60 degrees.
class SwingCurlIndicator : public Component {
public:
    static void describe(TypeDescription<SwingCurlIndicator>& type);
    Ref<Image> leftImage, rightImage;
    Ref<Transform> rotationTransform;

protected:
    void onWake() override { onFrame(); }
    void onFrame() override;
};

// The targets show the source's sprite.
class ImageBinder : public Component {
public:
    static void describe(TypeDescription<ImageBinder>& type);
    Ref<Image> sourceImage;  // that of its object unless set
    std::vector<Ref<Image>> targetImages;

protected:
    void onWake() override;
    void onFrame() override;

private:
    std::optional<std::shared_ptr<Sprite>> lastImage;
};

// A rectangle's right anchor follows an image's fill.
class ImageFillToAnchor : public Component {
public:
    static void describe(TypeDescription<ImageFillToAnchor>& type);
    Ref<Image> filledImage;
    Ref<RectTransform> rectTransform;

protected:
    void onWake() override { onFrame(); }
    void onFrame() override;
};

// The image on its object shows a second sprite while an animation holds `swap` true.
class ImageSwapper : public Component {
public:
    static void describe(TypeDescription<ImageSwapper>& type);
    bool swap = false;
    std::shared_ptr<Sprite> sprite2;

protected:
    void onWake() override;
    void onFrame() override;

private:
    Ref<Image> targetImage;
    std::shared_ptr<Sprite> sprite1;
    bool checkSwap = false;
};

// Gives a fitter the shape of an image's texture. Both are those of its object unless set.
class SpriteAspectRatioSetter : public Component {
public:
    static void describe(TypeDescription<SpriteAspectRatioSetter>& type);
    Ref<Image> image;
    Ref<AspectRatioFitter> aspectRatioFitter;
    void OnSpriteChanged();

protected:
    void onEnabled() override { OnSpriteChanged(); }
};

// One of five colours, counted from 1.
class SimpleImageColorSetter : public Component {
public:
    static void describe(TypeDescription<SimpleImageColorSetter>& type);
    int activeColor = 1;
    Ref<Graphic> image;
    Color color1, color2, color3, color4, color5;
    void changeToColor(int number);

protected:
    void onEnabled() override { changeToColor(activeColor); }
};

class ParticleController : public Component {
public:
    static void describe(TypeDescription<ParticleController>& type);
    std::vector<Ref<ParticleSystem>> particles;
    void PlayParticles(bool on);
};

// An emitter that is a box takes the size of an image, whenever that has another sprite.
class ParticleShapeSpriteSetter : public Component {
public:
    static void describe(TypeDescription<ParticleShapeSpriteSetter>& type);
    Ref<Image> image;
    Ref<ParticleSystem> particles;

protected:
    void onFrame() override;

private:
    std::shared_ptr<Sprite> lastSprite;
};

// For the system on its object.
class ParticleEmmisionRateSetter : public Component {
public:
    static void describe(TypeDescription<ParticleEmmisionRateSetter>& type);
    void SetEmissionRate(float perSecond);
};
