// Which game mode plays a head-to-head match.
#pragma once
#include "game/online/models/ModelEnums.h"
#include "game/ui/framework/TemplatePaths.h"

inline const char* gameModeOf(TourType game) {
    return game == TourType::fastbreak  ? TemplatePaths::SimultaneousH2HGameMode
           : game == TourType::nineball ? TemplatePaths::NineRuzuDuzuGameMode
                                        : TemplatePaths::H2HPoolGameMode;
}
