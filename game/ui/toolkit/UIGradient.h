// Tints a graphic with colours along a direction.
#pragma once
#include "engine/canvas/Graphic.h"
#include "engine/math/Gradient.h"

// The values index the table of directions in UIGradient::modify(), so order and table must change
// together.
enum class GradientDirection { Horizontal, Vertical, Diagonal };
void describe(EnumDescription<GradientDirection>& type);

// The settings of a gradient between two colours that a shader draws.
struct UIGradientData {
    struct TransformSettings {
        float rotation = 0;
        Vec2 rotationCenter{0.5f, 0.5f};
        bool correctAspect = true;
        Vec2 scale{1, 1}, offset;
    } transformSettings;
    struct GradientSettings {
        bool useGraphicColorAsTint = true;
        Color startColor = Color::white(), endColor = Color::blue();
        float radialness = 0, sCurveFilter = 1;
    } gradientSettings;
};

class UIGradient : public MeshEffect {
public:
    static void describe(TypeDescription<UIGradient>& type);

    GradientDirection GradientType() const { return direction; }
    void setGradientType(GradientDirection type) { change(direction, type); }
    // While false, colours are set at the existing vertices only, and inner keys don't show on a
    // plain quad.
    bool ModifyVertices() const { return cutsMesh; }  // needed for more than two colours
    void setModifyVertices(bool modify) { change(cutsMesh, modify); }
    float Offset() const { return offset; }
    // A share of the gradient by which the colours move forward: at zoom 1, an offset of 0.5 puts
    // the first colour in the middle.
    void setOffset(float value) { change(offset, value); }
    float Zoom() const { return zoom; }
    // Spreads the middle of the gradient over the mesh; 2 shows its middle half. Must not be zero,
    // as modify() divides by it.
    void setZoom(float value) { change(zoom, value); }
    const Gradient& EffectGradient() const { return gradient; }
    void setEffectGradient(const Gradient& value) { change(gradient, value); }

    void modify(UiMesh& mesh) override;

private:
    // Every setter goes through here, and marks the graphic dirty even when the value is the same.
    template<class V>
    void change(V& value, const V& to) {
        value = to;
        markDirty();
    }
    std::vector<float> stops(float zoomOffset) const;

    GradientDirection direction = GradientDirection::Horizontal;
    bool cutsMesh = false;
    float offset = 0, zoom = 1;
    Gradient gradient{{{Color::white(), 0}, {Color::black(), 1}}, {{1, 0}, {1, 1}}};
};
