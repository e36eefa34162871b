// A box with round corners, border and shadow: the body of panels and buttons. It is drawn from its measures, so it is
// crisp at every size and needs no picture.
#pragma once
#include "engine/canvas/Graphic.h"

class RoundedRect : public Graphic {
public:
    static void describe(TypeDescription<RoundedRect>& type);

    float radius() const { return look.radius; }  // half the shorter side at most: a large one makes a pill
    void setRadius(float radius) { change(look.radius, radius); }
    float borderWidth() const { return look.borderWidth; }
    void setBorderWidth(float width) { change(look.borderWidth, width); }
    Color borderColor() const { return look.borderColor; }
    void setBorderColor(Color color) { change(look.borderColor, color); }
    // The colour turns into this one towards the lower edge. Clear: it doesn't.
    Color lowerColor() const { return look.lowerColor; }
    void setLowerColor(Color color) { change(look.lowerColor, color); }
    float shadowSize() const { return look.shadowSize; }  // how far it spreads; 0 is none
    void setShadowSize(float size) { change(look.shadowSize, size); }
    Vec2 shadowOffset() const { return look.shadowOffset; }
    void setShadowOffset(Vec2 offset) { change(look.shadowOffset, offset); }
    Color shadowColor() const { return look.shadowColor; }
    void setShadowColor(Color color) { change(look.shadowColor, color); }

    void buildMesh(UiMesh& mesh) override;

private:
    struct Look {
        float radius = 0, borderWidth = 0;
        Color borderColor = Color::clear(), lowerColor = Color::clear();
        float shadowSize = 0;
        Vec2 shadowOffset{0, -6};
        Color shadowColor{0, 0, 0, 0.35f};
    };
    template<class V>
    void change(V& value, V to) {
        if (value == to) return;
        value = to;
        markDirty();
    }
    Look look;
};
