// Keeps the ornaments of a picture that is stretched, such as a cue's, in their places and proportions.
#pragma once
#include <vector>

#include "engine/base/Ref.h"
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include "engine/types/Described.h"

class RectTransform;

class CustomImageController : public Component {
public:
    static void describe(TypeDescription<CustomImageController>& type);
    enum class StretchType { Vertical, Horizontal, AvgOfBoth, MinOfBoth, MaxOfBoth };
    friend void describe(EnumDescription<StretchType>& type);

    // Does nothing without `origScale`, or when the three lists differ in length.
    void adjustToNewScale();

private:
    float stretchFactor() const;

    StretchType stretchType = StretchType::Vertical;
    std::vector<Ref<RectTransform>> scaleableChildren;
    std::vector<Vec2> scaleableChildrenOffsets, scaleableChildrenSizes;  // places and scales at `origScale`
    Vec2 origScale;                                                      // a size in the world
};
