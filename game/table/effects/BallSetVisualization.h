// Lets a set of balls come and go, all at once or one after the other.
#pragma once
#include <vector>

#include "engine/scene/Component.h"

enum class BallSetVisualizationFadeBehaviour { Instant, Wave, Snake };
void describe(EnumDescription<BallSetVisualizationFadeBehaviour>& type);

class BallSetVisualization : public Component {
public:
    static void describe(TypeDescription<BallSetVisualization>& type);
    void setVisibility(bool isVisible);

protected:
    void onFrame() override;

private:
    float cutoff(std::size_t ball) const;  // the visibility above which it is there

    BallSetVisualizationFadeBehaviour fadeBehaviour = BallSetVisualizationFadeBehaviour::Instant;
    float fadeRate = 1;  // a second
    std::vector<Ref<Object>> balls;
    bool visibilityTarget = true;
    float visibilityPercent = 1;
};
