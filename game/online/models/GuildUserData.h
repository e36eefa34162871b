// The player's club, those that he may join, and how he did in each.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/features/guilds/api/GuildInfo.h"
#include "game/online/models/ModelEnums.h"

// Keeps the player's current club as an optional id, beside his invitations, applications,
// messages and a record for each club. An invitation is a pending membership with its sender
// added, while an application is the bare pending membership under another name.
struct GuildUserData {
    static void describe(TypeDescription<GuildUserData>& type);

    struct PendingMembership {
        static void describe(TypeDescription<PendingMembership>& type);
        std::string guildId;
        Instant expiresAt, sendTime;
    };
    struct PendingInvitation : PendingMembership {
        static void describe(TypeDescription<PendingInvitation>& type);
        std::string invitingUserId;
        GuildRole invitingUserRole{};
    };
    using PendingApplication = PendingMembership;

    struct GuildRecord {
        static void describe(TypeDescription<GuildRecord>& type);
        struct LeagueRecord {
            static void describe(TypeDescription<LeagueRecord>& type);
            std::string guildLeagueSeasonId, guildLeagueId;
            bool completedSeasonWithGuild = false;
            int division = 0, rank = 0;
        };
        OrderedMap<std::string, LeagueRecord> leagueRecords;
        std::string activeGuildLeagueSeasonId;
    };

    // Test this before reading it: without a value there is no club id.
    std::optional<std::string> activeGuild;
    std::vector<PendingInvitation> invitations;
    // Held by pointer to the base, as storing by value would cut off what derived messages add.
    std::vector<std::shared_ptr<GuildInfo::GuildMessageBase>> messages;
    std::vector<PendingApplication> applications;
    OrderedSet<std::string> dismissedMessages;
    OrderedMap<std::string, GuildRecord> guildRecords;

private:
    // The static describe can name this although it is private, being a member itself.
    void afterRead();
};
