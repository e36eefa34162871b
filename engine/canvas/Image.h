// Pictures on a canvas.
#pragma once
#include "engine/canvas/Graphic.h"

struct Sprite;

// Where the sprite lies on its texture, from 0 to 1.
Rect shareOfTexture(const Sprite& sprite);

enum class ImageType { Simple, Sliced, Filled };
enum class FillMethod { Horizontal, Vertical, Radial };

// Without a sprite it is a plain rectangle. Sliced pictures keep the size of their border; any picture can be filled.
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

    void buildMesh(UiMesh& mesh) override;
    std::shared_ptr<Texture> texture() const override;

private:
    void addSliced(UiMesh& mesh, Rect place, Rect uv) const;
    void cutToFill(UiMesh& mesh, Rect place) const;
    template<class V>
    void change(V& value, V to);

    std::shared_ptr<Sprite> ownSprite;
    ImageType ownType = ImageType::Simple;
    FillMethod ownFill = FillMethod::Horizontal;
    float amount = 1, multiplier = 1;
    bool reversed = false, keepsAspect = false;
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
