// One step of a new player's way, and what its overlay is opened with.
#pragma once
#include <functional>
#include <optional>
#include <string>

#include "engine/async/Promise.h"
#include "engine/base/Ref.h"
#include "game/ui/framework/views/LayerType.h"

class RectTransform;

struct FTUEStep {
    std::string id;                 // also its key in the section "ftue"
    std::string templatePath = "";  // empty: the template of its id in Prefabs/Screens/FTUE/
    bool isFinalStep = false;       // completing it finishes the tutorial
    LayerType layer = LayerType::FTUE;
    std::string backgroundPath = "";

    // Other ways to be complete, or not to be.
    std::string requiredIncompleteStepId = "", requiredIncompleteStage = "";
    std::function<bool()> returnCompleteIfTrue = {}, returnIncompleteIfTrue = {};
};

struct FTUEStepLoadData {
    Ref<RectTransform> tutorialTarget = {}, secondayTarget = {};
    Ref<RectTransform> inputHoleTarget = {};      // where touches get through; else on `tutorialTarget`
    std::string message = "", instructions = "";  // empty: the step's own text
    std::optional<Promise<>> didShowPromise = {};
    std::optional<Promise<>> dismissPromise = {};                      // resolved half a second after the dismissal
    float enableGestureDelayTime = -1, enableFocusHoleDelayTime = -1;  // negative: as the overlay has it
    std::shared_ptr<FTUEStep> step = {};                               // the manager fills it in
};

// On the bus, once the server has been told.
struct TutorialFinishedEvent {};
