#include "game/table/rules/fastbreak/SimultaneousH2HPenalty.h"

int SimultaneousH2HPenalty::pointsFor(Type type) {
    switch (type) {
        case Type::SunkTargetBall:
            return 0;
        case Type::NoShot:
        case Type::IllegalPocket:
            return 2;
        default:
            return 1;
    }
}
