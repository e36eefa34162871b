// The templates from which a match makes its balls, markers and cues.
#pragma once
#include <memory>
#include <vector>

#include "engine/types/Described.h"

class Template;

struct PoolEngineData {
    static void describe(TypeDescription<PoolEngineData>& type);
    std::vector<std::shared_ptr<Template>> ballTemplates;  // by ball id; each has a PoolBall
    std::shared_ptr<Template> railHighlighter, targetRingController, feltMineController, cueStickController;
    std::shared_ptr<Template> deadBallMark, explodingBallMark;  // around balls that burst
};
