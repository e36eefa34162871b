// The cups that a player takes or took part in.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/online/models/ModelEnums.h"

struct CorvaneCupEntry {
    static void describe(TypeDescription<CorvaneCupEntry>& type);
    std::string corvaneCupId;  // such as "corvaneCup.12"
    std::string corvaneCupInstanceId;
    Instant startDate, endTime;
    // The braces give it the enum's zero value rather than leaving it undefined.
    CorvaneCupBracket bracket{};
    int corvaneCupRank = 0, corvaneCupScore = 0;
    // The tournament and the battle have a rank and score of their own beside those of the whole
    // cup. Each starts at 0.
    int tournamentRank = 0, tournamentScore = 0;
    int battleRank = 0, battleScore = 0;
    std::vector<std::int64_t> rewardDefnIds;
    std::string logoImageUrl, toasterImageUrl;
    Instant dateJoined;
    int cohortSize = 0;

    std::string idBase() const;
    int cupNumber() const;  // 0 when the id has none
    // The three cup names differ only in the key that they hand to `cupName`.
    std::string overallLocalizedCupName() const { return cupName("overall-name"); }
    std::string royaleLocalizedCupName() const { return cupName("royale-name"); }
    std::string tournamentLocalizedCupName() const { return cupName("tournament-name"); }
    std::string localizedBracketName() const { return localizedBracketName(bracket); }
    // Static, so a bracket can be named without an entry; the overload above passes the entry's
    // own.
    static std::string localizedBracketName(CorvaneCupBracket bracket);

    // The cups that still run or in which he got a rank, the newest first.
    static std::vector<CorvaneCupEntry> filtered(std::vector<CorvaneCupEntry> entries, Instant now);

private:
    std::string cupName(const std::string& key) const;
};

struct CorvaneCupUserData {
    static void describe(TypeDescription<CorvaneCupUserData>& type);
    // Empty while no cup is active, so check it before use.
    std::optional<CorvaneCupEntry> activeEntry;
    std::vector<CorvaneCupEntry> completedEntries;

    // `filtered` takes its list by value, so it works on a copy and `completedEntries` keeps its
    // order and its content. `now` comes from the caller, who can use one moment for several
    // calls.
    std::vector<CorvaneCupEntry> filteredCompletedEntries(Instant now) const {
        return CorvaneCupEntry::filtered(completedEntries, now);
    }
    std::vector<CorvaneCupEntry> combineActiveAndCompletedEntries(Instant now) const;
};
