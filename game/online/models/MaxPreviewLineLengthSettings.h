// The longest aim lines. They are stored in feet; the table counts in yards.
#pragma once
#include "engine/types/Described.h"

// A limit that was never filled in is 0 feet, and so 0 yards: a line of no length, not one without
// limit.
struct MaxPreviewLineLengthSettings {
    static void describe(TypeDescription<MaxPreviewLineLengthSettings>& type);
    // A third, rounded to a float: 6 feet come out as about 2 yards, so results shouldn't be
    // compared for exact equality.
    static constexpr float FEET_TO_YARDS = 0.33333334f;

    float maxTargetLineLength = 0, maxCueBallLineLength = 0, maxKickLineLength = 0;
    float maxComboLineLength = 0, maxBankLineLength = 0, maxCaromLineLength = 0;

    // Converts at each call and leaves the stored feet alone, so the result must not be written
    // back to the field.
    float maxTargetLineLengthInYds() const { return maxTargetLineLength * FEET_TO_YARDS; }
    float maxCueBallLineLengthInYds() const { return maxCueBallLineLength * FEET_TO_YARDS; }
    float maxKickLineLengthInYds() const { return maxKickLineLength * FEET_TO_YARDS; }
    float maxComboLineLengthInYds() const { return maxComboLineLength * FEET_TO_YARDS; }
    float maxBankLineLengthInYds() const { return maxBankLineLength * FEET_TO_YARDS; }
    float maxCaromLineLengthInYds() const { return maxCaromLineLength * FEET_TO_YARDS; }
};
