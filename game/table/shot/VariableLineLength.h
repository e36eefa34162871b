// The longest that a preview line may be, while it changes from that of the old cue ball to that of the new one.
#pragma once

class VariableLineLength {
public:
    void startLineLengthAnimation(float start, float end);
    void setLerpValue(float progress);  // at 1 or more the change is over
    float getCurrentLineLength() const;
    float getMaxLineLength() const { return startLength > endLength ? startLength : endLength; }

private:
    float startLength = 0, endLength = 0, lerpValue = 1;
};
