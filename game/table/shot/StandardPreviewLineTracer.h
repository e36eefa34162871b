// Straight preview lines, made of casts against the colliders of the table in place of a simulation.
#pragma once
#include "engine/math/Ray.h"
#include "engine/scene/Layers.h"
#include "game/table/shot/PreviewLineConfig.h"
#include "game/table/shot/PreviewLineInfo.h"

struct Hit;

enum class PreviewLineType {
    AimLine,                // of the cue ball until its first contact
    CueballDeflectionLine,  // of the cue ball after it hit a ball
    TargetLine,             // of that ball
    KickLine,               // of the cue ball after a cushion that it met first
    BankLine,               // of the target ball after a cushion
    CaromLine,              // of the target ball after it hit a ball
    ComboLine,              // of that ball
    UnKnown
};

struct StandardPreviewLineSegmentData {
    LineSegment lineSegment;
    Ref<BallListener> ballListener;  // the ball of a target line
    PreviewLineType previewLineType = PreviewLineType::UnKnown;
    std::optional<Vec3> hitPoint;  // what the ball touches at the end of the line
};

struct StandardPreviewLineData {
    std::optional<StandardPreviewLineSegmentData> aimLine, targetLine, kickLine, cueballDeflectionLine, bankLine,
        comboLine, caromLine;
    void setSegmentData(const StandardPreviewLineSegmentData& line);
};

class StandardPreviewLineTracer {
public:
    StandardPreviewLineTracer(const PreviewLineConfig& config, LayerMask ballAndBoardLayerMask)
        : config(config), ballsAndCushions(ballAndBoardLayerMask) {}
    void setConfig(const PreviewLineConfig& newConfig) { config = newConfig; }

    // From the middle of the cue ball.
    const StandardPreviewLineData& trace(const Ray& ray);
    const StandardPreviewLineData& getLineData() const { return lines; }

private:
    void trace(const Ray& ray, PreviewLineType type, BallListener* ball);
    void addConnections(const StandardPreviewLineSegmentData& line, Vec3 direction, const Hit& hit);
    Vec3 getCollisionPt(Vec3 start, Vec3 end) const;
    float getLineDistance(PreviewLineType type) const;

    PreviewLineConfig config;
    LayerMask ballsAndCushions;
    StandardPreviewLineData lines;
};
