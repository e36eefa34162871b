// A box with round corners: the body of panels, cards and buttons. From back to front it has a shadow, an outline
// around it, a lip below, its face, a glow on that, a thin upper edge and a border. Its `color` is that of the face
// alone: a `CanvasGroup` fades all of it.
#pragma once
#include "engine/canvas/Graphic.h"

struct BoxStyle {
    float radius = 0;                   // half the shorter side at most: a large one makes a pill
    Vec4 corners{-1, -1, -1, -1};       // radii of their own: upper left, upper right, lower right, lower left
    Color lowerColor = Color::clear();  // the face turns into it towards the lower edge, unless it is clear
    std::vector<Shade> shades;          // instead of that: several colours from the top, multiplied with `color`
    bool sideways = false;              // both run from left to right

    float borderWidth = 0;
    Color borderColor = Color::clear(), borderLowerColor = Color::clear();
    float edgeWidth = 0;  // light, it raises the box; dark, it sinks it
    Color edgeColor = Color::clear();
    float lipHeight = 0;
    Color lipColor = Color::clear();
    float outlineWidth = 0;
    Color outlineColor = Color::clear();
    float shadowSize = 0;  // how far it reaches; 0 is none
    Vec2 shadowOffset{0, -6};
    Color shadowColor{0, 0, 0, 0.35f};

    Color glowColor = Color::clear();
    float glowStrength = 1;
    Vec2 glowAt{0.5f, 0.5f};   // shares, from the upper left corner
    Vec2 glowSize, glowShare;  // its radii: in units, and as shares of the box
    bool operator==(const BoxStyle&) const = default;
};

class RoundedRect : public Graphic {
public:
    static void describe(TypeDescription<RoundedRect>& type);

    const BoxStyle& boxStyle() const { return style; }
    void setBoxStyle(BoxStyle now) { change(style, std::move(now)); }
    float radius() const { return style.radius; }
    void setRadius(float radius) { change(style.radius, radius); }
    void setLowerColor(Color color) { change(style.lowerColor, color); }
    void setBorderColor(Color color) { change(style.borderColor, color); }
    void setShadowColor(Color color) { change(style.shadowColor, color); }
    void setGlowColor(Color color) { change(style.glowColor, color); }

    void buildMesh(UiMesh& mesh) override;

private:
    template<auto member>
    using Value = std::remove_cvref_t<decltype(BoxStyle().*member)>;
    template<auto member>
    Value<member> get() const {
        return style.*member;
    }
    template<auto member>
    void set(Value<member> value) {
        change(style.*member, std::move(value));
    }
    template<auto member>
    static void describeOne(TypeDescription<RoundedRect>& type, std::string_view name);

    BoxStyle style;
};
