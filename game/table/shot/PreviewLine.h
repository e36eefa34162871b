// The path of one ball: a chain of pieces, each of which fades out at its end or ends in a mark.
#pragma once
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/math/Color.h"
#include "engine/math/Vec.h"
#include "engine/types/Described.h"

class Material;
class SpriteRendererTableOverlay;
class TableOverlayLine;
class VariableLineLength;
struct Sprite;

struct PreviewLineSettings {
    static void describe(TypeDescription<PreviewLineSettings>& type);
    float lineWidth = 0.06f;         // metres, with room for the soft edges
    float lineFadeDistance = 0.05f;  // of the fading end
    Color defaultColor{1, 1, 1, 0.7843137f};
};

class PreviewLine {
public:
    static void describe(TypeDescription<PreviewLine>& type);

    void init(const PreviewLineSettings& settings);
    // The piece with this number. With a collision point it ends there, in its mark, which looks at the hit point.
    void show(int segment, std::span<const Vec3> positions, std::optional<Vec3> collisionPoint = {},
              std::optional<Vec3> hitPoint = {});
    void hide(int segment);
    void setFadeOverride(bool fadeOn);
    void setShadow(bool isShown, bool instant);
    void setVariableLineLength(int segment, const VariableLineLength& length);
    void setColor(Color color);
    void applyLineTint(Color tint, float bloom);
    void setInvalidTarget(bool isInvalid);  // the shot would be a foul
    void clearPositionCache();
    // Once a frame while the line is shown.
    void update(float lineSpeedOffset, bool is3DCamera, float timestep);

private:
    struct Segment {
        static void describe(TypeDescription<Segment>& type);
        Ref<TableOverlayLine> lineRenderer, shadowLineRenderer;
        Ref<SpriteRendererTableOverlay> endOfLineSprite;

        // Not in templates.
        bool endsInMark = false;
        const VariableLineLength* longest = nullptr;
    };
    struct Look {
        static void describe(TypeDescription<Look>& type);
        // Without a material the line keeps the one that it shows: name one for both looks, or for neither.
        std::shared_ptr<Material> line;
        std::shared_ptr<Material> markMaterial;
        std::shared_ptr<Sprite> mark;
    };

    template<class F>
    void eachLine(F function);
    template<class F>
    void eachSprite(F function);
    static void fade(Segment& segment, bool fadeOn);
    void applyLineLength(const Segment& segment, TableOverlayLine& line, bool is3DCamera) const;

    std::vector<Segment> segments;
    Look valid, invalid;
    PreviewLineSettings settings;
    bool showsShadow = false;
};
