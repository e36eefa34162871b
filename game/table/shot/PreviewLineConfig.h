// How far the preview lines of a cue ball go, in metres; 0 leaves a line out.
#pragma once
#include "game/table/physics/simulation/PreviewPaths.h"

struct CueBallProgressionItem;

struct PreviewLineConfig {
    float targetLineLength = 0, cueBallLineLength = 0, kickLineLength = 0;
    float comboLineLength = 0, caromLineLength = 0, bankLineLength = 0;
    bool displayCurveLine = false;  // the previewed power follows the slider

    PreviewLineConfig() = default;
    PreviewLineConfig(const CueBallProgressionItem& cueBall, bool disableKickAndDynamicPreviewLine);
    static PreviewLineConfig longest();

    float targetLineLengthSqr() const { return targetLineLength * targetLineLength; }
    float kickLineLengthSqr() const { return kickLineLength * kickLineLength; }
    PreviewLineLengths lengths() const;
    bool Equals(const PreviewLineConfig& other) const;  // but for rounding
};
