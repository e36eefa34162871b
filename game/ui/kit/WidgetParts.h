// What a few of the kit's widgets need beyond boxes, texts and looks.
#pragma once
#include "engine/canvas/Image.h"
#include "engine/canvas/Layout.h"

class RoundedRect;

// A line along the top of a row, unless that is the first of its list.
class Divider : public Graphic {
public:
    Divider() { raycastTarget = false; }
    static void describe(TypeDescription<Divider>& type);
    void buildMesh(UiMesh& mesh) override;

protected:
    bool isOutdated() const override { return isFirst() != wasFirst; }

private:
    bool isFirst() const;
    bool wasFirst = false;
};

// One colour for a card's glow, border and label.
class RarityColor : public Component {
public:
    static void describe(TypeDescription<RarityColor>& type);
    Color rarity() const { return color; }
    void setRarity(Color rarity);

private:
    Ref<RoundedRect> box, halo;
    Ref<Graphic> label;
    Color color;
};

// For a controller that fills an `Image`: it draws nothing, and the `Slider` or the `Ring` on its object follows it.
class FillImage : public Image {
public:
    FillImage() { raycastTarget = false; }
    static void describe(TypeDescription<FillImage>& type);
    void buildMesh(UiMesh&) override {}

protected:
    void onLate() override;
};

// The content of a list is at least as high as its view, so that its parts can share what is left on a tall screen.
class FillView : public Component, public LayoutItem {
public:
    static void describe(TypeDescription<FillView>& type);
    LayoutSizes layoutSizes(Axis axis) const override;
};
