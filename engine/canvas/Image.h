// Pictures on a canvas.
#pragma once
#include <optional>

#include "engine/canvas/Graphic.h"
#include "engine/canvas/Layout.h"

struct Sprite;

// Where the sprite lies on its texture, from 0 to 1.
Rect shareOfTexture(const Sprite& sprite);

enum class ImageType { Simple, Sliced, Filled };
enum class FillMethod { Horizontal, Vertical, Radial };

// In shares of the rectangle, from its upper left corner.
struct OvalFade {
    Vec2 at{0.5f, 0.5f}, radii{0.5f, 0.5f};
    float from = 0.55f;  // the share of the radii within which the picture is whole
    bool operator==(const OvalFade&) const = default;
    static void describe(TypeDescription<OvalFade>& type);
};

// Without a sprite it is a plain rectangle, or nothing if it would keep a picture's shape. Sliced pictures keep the
// size of their border; any picture can be filled.
class Image : public Graphic {
public:
    static void describe(TypeDescription<Image>& type);

    const std::shared_ptr<Sprite>& sprite() const { return ownSprite; }
    void setSprite(std::shared_ptr<Sprite> sprite);
    ImageType type() const { return ownType; }
    void setType(ImageType type);
    FillMethod fill() const { return ownFill; }
    void setFill(FillMethod fill);
    bool fillReversed() const { return reversed; }  // from the right, from the top, against the clock
    void setFillReversed(bool reversed);
    float fillAmount() const { return amount; }
    void setFillAmount(float amount);  // clamped to 0..1; below 1 it also cuts pictures that aren't of the type Filled
    float pixelsPerUnitMultiplier() const { return multiplier; }  // of sliced borders: larger is finer
    void setPixelsPerUnitMultiplier(float multiplier);
    bool preserveAspect() const { return keepsAspect; }
    void setPreserveAspect(bool preserve);
    void setNativeSize();  // the rectangle takes the sprite's size

    bool cover() const { return covers; }  // keeps its shape and fills the rectangle; what sticks out is left off
    void setCover(bool cover) { change(covers, cover); }
    Vec2 focus() const { return ownFocus; }  // what stays of it then, from the upper left corner
    void setFocus(Vec2 focus) { change(ownFocus, focus); }
    float radius() const { return corner; }  // of the corners; a large one makes it round
    void setRadius(float radius) { change(corner, radius); }
    bool grey() const { return isGrey; }
    void setGrey(bool grey) { change(isGrey, grey); }
    bool silhouette() const { return isFlat; }  // its outline, filled with the colour
    void setSilhouette(bool silhouette) { change(isFlat, silhouette); }
    const Padding& fade() const { return fades; }  // over how many units it fades towards each edge
    void setFade(Padding fade) { change(fades, fade); }
    const std::optional<OvalFade>& ovalFade() const { return oval; }
    void setOvalFade(std::optional<OvalFade> fade) { change(oval, fade); }
    float shadow() const { return shadowDrop; }  // how far below it its black copy lies
    void setShadow(float drop) { change(shadowDrop, drop); }

    bool isBlank() const override { return !ownSprite; }
    void buildMesh(UiMesh& mesh) override;
    std::shared_ptr<Texture> texture() const override;

protected:
    bool staysNearRect() const override { return true; }

private:
    Rect addPicture(UiMesh& mesh) const;
    void finishPicture(UiMesh& mesh, Rect place) const;
    void addSliced(UiMesh& mesh, Rect place, Rect uv) const;
    void cutToFill(UiMesh& mesh, Rect place) const;

    std::shared_ptr<Sprite> ownSprite;
    ImageType ownType = ImageType::Simple;
    FillMethod ownFill = FillMethod::Horizontal;
    float amount = 1, multiplier = 1;
    float corner = 0, shadowDrop = 0;
    Vec2 ownFocus{0.5f, 0.5f};
    Padding fades;
    std::optional<OvalFade> oval;
    bool reversed = false, keepsAspect = false, covers = false, isGrey = false, isFlat = false;
};

// A whole texture, or any part of it, as a picture.
class RawImage : public Graphic {
public:
    static void describe(TypeDescription<RawImage>& type);

    std::shared_ptr<Texture> texture() const override { return ownTexture; }
    void setTexture(std::shared_ptr<Texture> texture);
    Rect uvRect() const { return part; }  // shares of the texture; beyond 0 to 1 it repeats
    void setUvRect(Rect rect);

    void buildMesh(UiMesh& mesh) override;

private:
    std::shared_ptr<Texture> ownTexture;
    Rect part{0, 0, 1, 1};
};
