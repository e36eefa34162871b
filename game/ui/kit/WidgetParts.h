// What a few of the kit's widgets need beyond boxes, texts and looks.
#pragma once
#include <string>
#include <vector>

#include "engine/canvas/Image.h"
#include "engine/canvas/Layout.h"
#include "engine/canvas/PointerEvents.h"

class RoundedRect;
class Text;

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

// On a button that may have a price: one that hasn't stood there for a moment, or where something was clicked a moment
// ago, takes no taps. They were meant for what stood there before: another button, another price, a popup that has
// closed, a list that has moved by itself, or the purchase that the first half of a double tap has made.
class PriceGuard : public Component, public PressCatcher {
public:
    static void describe(TypeDescription<PriceGuard>& type);
    bool onTouched(PointerEvent& event) override;

protected:
    void onFrame() override;
    void onDisabled() override { offer.clear(); }

private:
    int clickThrough() const;
    std::string currentOffer() const;
    void notice();

    std::vector<Ref<Text>> words;
    float moment = 0.7f;  // in seconds; longer where more than the price is at stake
    std::string offer;
    float secondsStood = 0;
    int latestClick = 0;
};
