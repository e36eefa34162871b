// A number that changes over time, drawn through keys; before the first and after the last key it stands still.
#pragma once
#include <vector>

struct CurveKey {
    float time = 0, value = 0;
    // Slopes before and behind the key. An infinite one holds the earlier key's value up to the next key.
    float inTangent = 0, outTangent = 0;
    bool operator==(const CurveKey&) const = default;
};

class Curve {
public:
    Curve() = default;
    explicit Curve(std::vector<CurveKey> keys);

    static Curve constant(float value);
    static Curve linear(float startTime, float startValue, float endTime, float endValue);
    static Curve easeInOut(float startTime, float startValue, float endTime, float endValue);

    float evaluate(float time) const;  // 0 without keys

    const std::vector<CurveKey>& keys() const { return sorted; }
    bool operator==(const Curve&) const = default;

private:
    std::vector<CurveKey> sorted;
};
