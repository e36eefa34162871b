// The features that the cue school opens one by one.
#pragma once
#include "engine/types/Described.h"
#include "game/features/checkpoint/api/CheckpointChallenge.h"
#include "game/features/h2hchallenge/api/H2HChallenge.h"

// Each value also has a text name in describe(), so a new feature goes into both. The enum is
// scoped, which keeps CheckpointChallenge apart from the type of that name.
enum class CueSchoolUnlock {
    Tables,
    TableBonuses,
    CueBalls,
    Tournaments,
    Battles,
    FastBreak,
    Solo,
    Friends,
    KrellPass,
    CorvaneCup,
    StoreSpecialOffers,
    StoreDailyCues,
    StoreCueBags,
    StoreKrellPass,
    FreeRewards,
    EightPins,
    MOTDs,
    LuckyShot,
    CheckpointChallenge,
    H2HChallenge,
    Guild
};
void describe(EnumDescription<CueSchoolUnlock>& type);
