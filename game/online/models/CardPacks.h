// So many cards of a cue, cue balls or shards, as a reward brings them.
#pragma once
#include <cstdint>
#include <optional>
#include <string>

#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

struct CueCardPack {
    static void describe(TypeDescription<CueCardPack>& type);
    std::string cue;
    std::int64_t count = 0;

    std::int64_t addCount(std::int64_t amount) { return count += amount; }
};

struct CueBallCardPack {
    static void describe(TypeDescription<CueBallCardPack>& type);
    std::string cueBall;
    std::int64_t count = 0;

    std::int64_t addCount(std::int64_t amount) { return count += amount; }
};

// A card of a table, of one of its parts at a level, or of a table bonus.
struct TablePack {
    static void describe(TypeDescription<TablePack>& type);
    std::string table;
    std::optional<TablePartType> tablePartType;
    std::optional<TableBonusType> tableBonusType;
    int tablePartLevel = 0;
    std::int64_t count = 0;

    std::int64_t addCount(std::int64_t amount) { return count += amount; }
};
