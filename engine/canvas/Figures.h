// Small graphics that are drawn from their measures alone. They take no touches unless told to.
#pragma once
#include <string>

#include "engine/canvas/Graphic.h"
#include "engine/canvas/Layout.h"

// An oval of light that fills its rectangle and fades with the square of the distance.
class Glow : public Graphic {
public:
    Glow() { raycastTarget = false; }
    static void describe(TypeDescription<Glow>& type);

    bool additive() const { return adds; }  // else it is painted over what is beneath
    void setAdditive(bool additive) { change(adds, additive); }

    void buildMesh(UiMesh& mesh) override;

private:
    bool adds = true;
};

// A ring, filled from the top with the clock: timers, gauges, spinners.
class Ring : public Graphic {
public:
    Ring() { raycastTarget = false; }
    static void describe(TypeDescription<Ring>& type);

    float thickness() const { return width; }
    void setThickness(float thickness) { change(width, thickness); }
    float fillAmount() const { return amount; }
    void setFillAmount(float share);
    bool fillReversed() const { return reversed; }
    void setFillReversed(bool now) { change(reversed, now); }
    Color trackColor() const { return track; }  // of the whole ring, behind the filled part
    void setTrackColor(Color color) { change(track, color); }
    bool tail() const { return hasTail; }  // it fades towards where it begins
    void setTail(bool tail) { change(hasTail, tail); }

    void buildMesh(UiMesh& mesh) override;

private:
    float width = 10, amount = 1;
    Color track = Color::clear();
    bool reversed = false, hasTail = false;
};

// Covers its rectangle but for a rounded hole around another one, and lets touches through there.
class Cutout : public Graphic {
public:
    static void describe(TypeDescription<Cutout>& type);

    Ref<RectTransform> hole;
    float radius = 0;

    bool isHit(Vec2 point) const override;
    void buildMesh(UiMesh& mesh) override;

protected:
    void onLate() override;

private:
    Rect holePlace() const;
    Rect drawnHole;
};

// A sign of the icon font, by its name in content/fonts/icons.txt, as large as its rectangle. Layout groups leave it
// its size. Inside a text write <icon=lock>.
class Icon : public Graphic, public LayoutItem {
public:
    Icon() { raycastTarget = false; }
    static void describe(TypeDescription<Icon>& type);

    const std::string& icon() const { return name; }
    void setIcon(std::string icon);  // throws for a name that the font hasn't; empty takes no room

    void buildMesh(UiMesh& mesh) override;
    LayoutSizes layoutSizes(Axis axis) const override;
    bool ignoresLayout() const override { return name.empty(); }

protected:
    bool isOutdated() const override;

private:
    std::string name;
    int glyphGeneration = 0;
};
