// What the cup's screens are opened with.
#pragma once
#include <memory>
#include <string>

#include "game/online/models/RewardDefns.h"

struct CorvaneCupRewardGrant;

struct CorvaneCupLoadData {
    enum class View { OVERALL, TOURNAMENT, ROYALE };
    std::string userId;
    View startOnView = View::OVERALL;
};

// TemplatePaths::CorvaneCupStandingsScreen: how the points of tournaments or of a battle have moved him.
struct CorvaneCupStandingsLoadData {
    CorvaneCupType type{};
    CorvaneCupStats corvaneCupStats;
};

// TemplatePaths::CorvaneCupEndingScreen: his place in one of the standings of a cup that has ended.
struct CorvaneCupEndingLoadData {
    CorvaneCupType type{};
    std::shared_ptr<CorvaneCupRewardGrant> grant;
};
