/*
 * Blends linearly between two lengths: from 100 to 40, a progress of 0.25 gives 85.
 */
#include "game/table/shot/VariableLineLength.h"

#include <algorithm>

void VariableLineLength::startLineLengthAnimation(float start, float end) {
    startLength = start;
    endLength = end;
    lerpValue = 0;
}

void VariableLineLength::setLerpValue(float progress) {
    lerpValue = progress;
    // With both ends equal, getMaxLineLength stops counting the old length.
    if (progress >= 1) startLength = endLength;
}

float VariableLineLength::getCurrentLineLength() const {
    return std::max(0.f, startLength + (endLength - startLength) * lerpValue);
}
