// One shot of fast break as the match reports it.
#pragma once
#include "game/table/modes/AdapterUtils.h"
#include "game/table/rules/fastbreak/SimultaneousH2HShotProgress.h"

struct FastBreakShotInfo {
    static void describe(TypeDescription<FastBreakShotInfo>& type);
    SimultaneousH2HShotProgress shotResult;
    std::optional<float> tieBreakerDistance;  // of a valid shot of the tie-break
};

struct SimultaneousH2HSimResults : H2HSimResults {
    FastBreakShotInfo fastbreakShotInfo;
};
