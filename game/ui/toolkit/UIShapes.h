// Shapes of pictures.
#pragma once
#include <vector>

#include "engine/canvas/Image.h"

enum class SkewDirection { Horizontal, Vertical };
void describe(EnumDescription<SkewDirection>& type);

// A plain rectangle with two slanting sides.
class UIParallelogram : public Image {
public:
    static void describe(TypeDescription<UIParallelogram>& type);
    void buildMesh(UiMesh& mesh) override;

private:
    SkewDirection skewDirection = SkewDirection::Horizontal;
    float skewAngle = 0;  // two thirds of the angle that is seen
};

// Fits the corners of sliced pictures to a margin.
class RoundedCornerHelper : public Component {
public:
    static void describe(TypeDescription<RoundedCornerHelper>& type);
    void OnUpdatePixelMultiplier();

protected:
    void onEnabled() override { OnUpdatePixelMultiplier(); }

private:
    float padding = 0;
    int scaleMultiplier = 1;
    std::vector<Ref<Image>> images;
};
