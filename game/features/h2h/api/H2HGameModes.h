// Which game mode plays a head-to-head match.
#pragma once
#include "game/features/h2h/api/TemplatePaths.h"
#include "game/online/models/ModelEnums.h"

// Any type other than fastbreak and nineball gets the mode of 8-ball, including one that is added
// to TourType later.
inline const char* gameModeOf(TourType game) {
    return game == TourType::fastbreak  ? TemplatePaths::SimultaneousH2HGameMode
           : game == TourType::nineball ? TemplatePaths::NineRuzuDuzuGameMode
                                        : TemplatePaths::H2HPoolGameMode;
}
