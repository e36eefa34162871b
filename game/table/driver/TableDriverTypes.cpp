/*
 * Registers three table components in one function, so that a single call makes them known to the
 * type system.
 */
#include "engine/types/TypeDescription.h"
#include "game/table/driver/BallIndicator.h"
#include "game/table/driver/BallsUIManager.h"
#include "game/table/driver/RailHighlighter.h"

void registerTableDriverTypes() {
    registerType<BallsUIManager>();
    registerType<RailHighlighter>();
    registerType<BallIndicator>();
}
