/*
 * Copies a value from one part of the interface to another: a rotation or a fill to an image or
 * anchor, a sprite to other images, a picture's size to a fitter or an emitter. Most of the
 * followers poll in onFrame and remember or compare the last value, so they write only after a
 * change. The others do their work when an operation is called, and two of these also run it on
 * being enabled. Unset references are mostly skipped silently, while the colour setter logs an
 * error.
 */
#include "game/ui/toolkit/components/ImageHelpers.h"

#include "engine/base/Log.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Layout.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/graphics/Sprite.h"
#include "engine/graphics/Texture.h"
#include "engine/types/TypeDescription.h"

void SwingCurlIndicator::describe(TypeDescription<SwingCurlIndicator>& type) {
    type.name("SwingCurlIndicator")
        .base<Component>()
        .field("leftImage", &SwingCurlIndicator::leftImage)
        .field("rightImage", &SwingCurlIndicator::rightImage)
        .field("rotationTransform", &SwingCurlIndicator::rotationTransform);
}

// The z of a rotation is the sine of half the angle when the turn is about z alone, so doubling it
// gives 2 * sin(30°) = 1 at 60 degrees and about 0.35 at 20. The right image gets the value and
// the left its negative, so one fills while the other is given a number below zero. Without a
// transform both get 0.
void SwingCurlIndicator::onFrame() {
    const float turn = rotationTransform ? 2 * rotationTransform->rotation().z : 0;
    if (leftImage) leftImage->setFillAmount(-turn);
    if (rightImage) rightImage->setFillAmount(turn);
}

void ImageBinder::describe(TypeDescription<ImageBinder>& type) {
    type.name("ImageBinder")
        .base<Component>()
        .field("sourceImage", &ImageBinder::sourceImage)
        .field("targetImages", &ImageBinder::targetImages);
}

// The source must be found before onFrame is called, since that returns at once without one. The
// call gives the targets their sprite on waking, not a frame later.
void ImageBinder::onWake() {
    if (!sourceImage) sourceImage = getComponent<Image>();
    onFrame();
}

void ImageBinder::onFrame() {
    // An empty lastImage equals no sprite, not even a null one, so the first pass always copies.
    // After that the targets are written only when the source's sprite changes, and a sprite set
    // on a target by other code stays until then.
    if (!sourceImage || lastImage == sourceImage->sprite()) return;
    lastImage = sourceImage->sprite();
    for (const auto& target : targetImages)
        if (target) target->setSprite(*lastImage);
}

void ImageFillToAnchor::describe(TypeDescription<ImageFillToAnchor>& type) {
    type.name("ImageFillToAnchor")
        .base<Component>()
        .field("filledImage", &ImageFillToAnchor::filledImage)
        .field("rectTransform", &ImageFillToAnchor::rectTransform);
}

// A fill of 0.4 puts the right anchor at 40 percent of the parent's width. The height part of the
// anchor is passed back as it was.
void ImageFillToAnchor::onFrame() {
    if (filledImage && rectTransform && rectTransform->anchorMax().x != filledImage->fillAmount())
        rectTransform->setAnchorMax({filledImage->fillAmount(), rectTransform->anchorMax().y});
}

void ImageSwapper::describe(TypeDescription<ImageSwapper>& type) {
    type.name("ImageSwapper")
        .base<Component>()
        .field("swap", &ImageSwapper::swap)
        .field("sprite2", &ImageSwapper::sprite2);
}

// Whatever the image shows on waking becomes the first sprite, the one it returns to when swap
// goes false.
void ImageSwapper::onWake() {
    targetImage = getComponent<Image>();
    if (targetImage) sprite1 = targetImage->sprite();
}

void ImageSwapper::onFrame() {
    // The exchange stores the new flag and yields the old one, so the sprite is set once for each
    // change. As checkSwap starts false, a swap that is already true takes effect in the first
    // frame.
    if (targetImage && std::exchange(checkSwap, swap) != swap) targetImage->setSprite(swap ? sprite2 : sprite1);
}

void SpriteAspectRatioSetter::describe(TypeDescription<SpriteAspectRatioSetter>& type) {
    type.name("SpriteAspectRatioSetter")
        .base<Component>()
        .field("image", &SpriteAspectRatioSetter::image)
        .field("aspectRatioFitter", &SpriteAspectRatioSetter::aspectRatioFitter)
        .operation("OnSpriteChanged", &SpriteAspectRatioSetter::OnSpriteChanged);
}

// Nothing here watches the sprite. Besides the run on being enabled, whoever changes the sprite
// has to call this.
void SpriteAspectRatioSetter::OnSpriteChanged() {
    if (!image) image = getComponent<Image>();
    if (!aspectRatioFitter) aspectRatioFitter = getComponent<AspectRatioFitter>();
    if (!image || !image->sprite() || !image->sprite()->texture) return;
    const Texture& texture = *image->sprite()->texture;
    // The casts keep the fraction: 300 by 200 gives 1.5, where whole numbers would give 1. The
    // size is that of the texture, not of the sprite's part in it.
    aspectRatioFitter->setAspectRatio(static_cast<float>(texture.width()) / static_cast<float>(texture.height()));
}

void SimpleImageColorSetter::describe(TypeDescription<SimpleImageColorSetter>& type) {
    type.name("SimpleImageColorSetter")
        .base<Component>()
        .field("activeColor", &SimpleImageColorSetter::activeColor)
        .field("image", &SimpleImageColorSetter::image)
        .field("color1", &SimpleImageColorSetter::color1)
        .field("color2", &SimpleImageColorSetter::color2)
        .field("color3", &SimpleImageColorSetter::color3)
        .field("color4", &SimpleImageColorSetter::color4)
        .field("color5", &SimpleImageColorSetter::color5)
        .operation("changeToColor", &SimpleImageColorSetter::changeToColor);
}

void SimpleImageColorSetter::changeToColor(int number) {
    // The number is kept before the checks, so a colour chosen while no image is set is applied
    // when the component is next enabled.
    activeColor = number;
    const std::string where = " on SimpleImageColorSetter on " + object().name + "!";
    if (!image) return logError("There is no target Image referenced" + where);
    if (number < 1 || number > 5) return logError("You must set a color value between 1 - 5" + where);
    // The range check above has to come first, as the number becomes an index: 3 picks element 2,
    // which is color3.
    image->setColor(std::array{color1, color2, color3, color4, color5}[number - 1]);
}

void ParticleController::describe(TypeDescription<ParticleController>& type) {
    type.name("ParticleController")
        .base<Component>()
        .field("particles", &ParticleController::particles)
        .operation("PlayParticles", &ParticleController::PlayParticles);
}

void ParticleController::PlayParticles(bool on) {
    for (const auto& system : particles)
        if (system) on ? system->play() : system->stop();
}

void ParticleShapeSpriteSetter::describe(TypeDescription<ParticleShapeSpriteSetter>& type) {
    type.name("ParticleShapeSpriteSetter")
        .base<Component>()
        .field("image", &ParticleShapeSpriteSetter::image)
        .field("particles", &ParticleShapeSpriteSetter::particles);
}

// The size is read from the image's rectangle, but only when the sprite changes; resizing the
// image alone does nothing. The box is 1 deep. As lastSprite starts null, an image without a
// sprite leaves the emitter as it is.
void ParticleShapeSpriteSetter::onFrame() {
    if (!image || !particles || image->sprite() == lastSprite) return;
    lastSprite = image->sprite();
    particles->shape.size = withZ(image->rect().size(), 1);
}

void ParticleEmmisionRateSetter::describe(TypeDescription<ParticleEmmisionRateSetter>& type) {
    type.name("ParticleEmmisionRateSetter")
        .base<Component>()
        .operation("SetEmissionRate", &ParticleEmmisionRateSetter::SetEmissionRate);
}

void ParticleEmmisionRateSetter::SetEmissionRate(float perSecond) {
    // The system is looked up on each call, so one added to the object later is found too.
    if (auto* const system = getComponent<ParticleSystem>()) system->emissionRate = perSecond;
}
