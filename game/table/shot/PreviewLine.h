// The path of one ball: a chain of pieces, each of which fades out at its end or ends in a mark.
#pragma once
#include <array>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/base/Described.h"
#include "engine/base/Ref.h"
#include "engine/math/Color.h"
#include "engine/math/Vec.h"

class Material;
class SpriteRendererTableOverlay;
class TableOverlayLine;
class VariableLineLength;
struct Sprite;

struct PreviewLineSettings {
    static void describe(TypeDescription<PreviewLineSettings>& type);
    float lineWidth = 0.057f;        // with room for the soft edges
    float lineFadeDistance = 0.05f;  // metres of the fading end
    Color defaultColor{1, 1, 1, 0.7843137f};
    Color dangerColor{1, 0.18f, 0.18f, 0.92f};  // the line would hit a wrong ball
};

class PreviewLine {
public:
    static void describe(TypeDescription<PreviewLine>& type);
    enum class LineEndType { FadeOut, Sprite };

    void init(const PreviewLineSettings& settings);
    // Of the piece with this number. A path with a collision point ends there, in its mark; `hitPoint` turns the mark.
    void setPositions(int segment, std::span<const Vec3> positions, std::optional<Vec3> collisionPoint = {},
                      std::optional<Vec3> hitPoint = {});
    void setEndType(int segment, LineEndType type);
    void setVariableLineLength(int segment, const VariableLineLength& length);
    void setFadeTarget(int segment, bool fadeOn);
    void setFadeTarget(bool fadeOn);
    void setFadeOverride(bool fadeOn, bool forceInstant = false);
    void setShadowLineRendererActivity(bool enable, bool instant);
    void setColor(Color color);
    void applyLineTint(Color tint, float bloom);
    void setInvalidTarget(bool isInvalidTarget);
    void clearPositionCache();
    // Once a frame while the line is shown.
    void update(float lineSpeedOffset, bool is3DCamera, float timestep);

    struct Segment {
        static void describe(TypeDescription<Segment>& type);
        Ref<TableOverlayLine> lineRenderer, shadowLineRenderer;
        Ref<SpriteRendererTableOverlay> endOfLineSprite;

        LineEndType lineEndType = LineEndType::FadeOut;
        bool fadeTarget = false;
        const VariableLineLength* variableLineLength = nullptr;
    };

private:
    void fade(Segment& segment, bool fadeOn);
    void applyLineLength(Segment& segment, bool is3DCamera, float timestep);

    std::vector<Segment> segments;
    std::shared_ptr<Material> defaultLineMaterial, invalidTargetLineMaterial;
    std::shared_ptr<Material> defaultSpriteMaterial, invalidTargetSpriteMaterial;
    std::shared_ptr<Sprite> defaultSprite, invalidTargetSprite;
    PreviewLineSettings settings;
};
