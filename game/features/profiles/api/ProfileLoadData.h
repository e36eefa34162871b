// What a player's profile, the report about him and a web page are opened with.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "game/features/friends/api/AddFlaggedContentCommand.h"

// Without it the profile shows the player himself.
struct UserProfileLoadData {
    std::string userId;
    bool launchedFromMainMenu = false;
    bool startOnTournamentHistory = false;
};

struct ReportUserLoadData {
    // The line of a chat that the report is about.
    struct ChatLine {
        std::string message;
        std::optional<Instant> timestamp = {};
        std::int64_t id = 0;
    };

    std::string flaggedUserId;
    std::vector<ReportedArea> defaultSelectedReportedAreas = {};
    std::optional<ChatLine> chatData = {};
};

struct WebViewLoadData {
    std::string url, title;
};
