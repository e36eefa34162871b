// What a player who has left is to be reminded of, and when.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "game/online/models/ModelEnums.h"

struct BattleInfo;
struct TournamentInfo;
struct User;

struct Reminder {
    int inSeconds = 0;
    std::string text;
    NotificationType type{};
};

struct ReminderFacts {
    Instant now;
    int pinsRequired = 0;
    std::vector<std::shared_ptr<BattleInfo>> scheduledBattles = {};
    std::vector<std::shared_ptr<TournamentInfo>> scheduledTournaments = {};
};

std::vector<Reminder> remindersFor(const User& user, const ReminderFacts& facts);
