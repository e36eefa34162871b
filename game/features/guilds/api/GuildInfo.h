// A club with its members, messages and seasons; and the short form of one, for lists.
#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/features/guilds/api/GuildSettings.h"
#include "game/online/models/ModelEnums.h"

struct GuildStats {
    static void describe(TypeDescription<GuildStats>& type);
    int battlesWon = 0, h2hMatchesWon = 0, checkpointChallengesCompleted = 0, tournamentsWon = 0, missionsCompleted = 0;
};

struct GuildInfo {
    static void describe(TypeDescription<GuildInfo>& type);

    enum class GuildPointsCategory { TOURNAMENT, BATTLE, H2H, SIDE_EVENT, MISC };
    // An enum cannot have a static describe of its own, so a friend function serves. It is found
    // by argument-dependent lookup, since the enum is a member of this class.
    friend void describe(EnumDescription<GuildPointsCategory>& type);
    // Each points category but MISC has a specialist by name here; the other two values match no
    // single category.
    enum class PointsSpecialization {
        TournamentSpecialist,
        BattleSpecialist,
        H2HSpecialist,
        BenchWarmer,
        SideEventSpecialist,
        QuadrupleThreat
    };
    friend void describe(EnumDescription<PointsSpecialization>& type);

    // The rights are worked out from the role alone, mostly by comparing enumerators, so their
    // order in GuildRole is part of the rule: moving one changes who may do what.
    struct GuildMember {
        static void describe(TypeDescription<GuildMember>& type);
        std::string userId;
        GuildRole role{};

        bool canInviteMembers() const { return role > GuildRole::MEMBER; }
        bool canAcceptJoinRequests() const { return role > GuildRole::MEMBER; }
        bool canKickMember() const { return role > GuildRole::MEMBER; }
        bool canSendGuildMessages() const { return role > GuildRole::MEMBER; }
        // The comparison is strict, so a VICE_CAPTAIN himself does not pass.
        bool canChangeMemberRole() const { return role > GuildRole::VICE_CAPTAIN; }
        // An exact match and not a threshold, so a higher role added later would not get this
        // right by itself.
        bool canEditGuildSettings() const { return role == GuildRole::PRESIDENT; }
    };
    struct PendingMembership {
        static void describe(TypeDescription<PendingMembership>& type);
        std::string userId;
        Instant expiresAt;
    };

    // The club's part in one season.
    struct GuildLeagueInstance {
        static void describe(TypeDescription<GuildLeagueInstance>& type);
        struct TimeSeriesScoreData {
            static void describe(TypeDescription<TimeSeriesScoreData>& type);
            Instant startTime;
            // Two levels, the user and then the category; either may lack a key, so test for it
            // before use.
            OrderedMap<std::string, OrderedMap<GuildPointsCategory, std::int64_t>> userScores;  // by user id
        };

        std::string guildLeagueId, guildLeagueSeasonId, guildId;
        int division = 0;
        // The 0 therefore stands for a place not yet known and must not be shown as a rank.
        int place = 0;  // from 1, once it is known
        std::vector<TimeSeriesScoreData> leagueScores;
        LeagueProgression progression{};
        GuildStats stats;

        std::string idBase() const;
        std::string localizedSeasonTitle() const;

        using CategoryFilter = std::function<bool(GuildPointsCategory)>;
        using UserFilter = std::function<bool(const std::string&)>;
        // Pass a real function for both filters: an empty std::function throws when it is called.
        std::int64_t getPoints(const CategoryFilter& categoryPredicate, const UserFilter& userIdPredicate) const;
        std::int64_t getGuildPointsForUser(const std::string& userId) const;
        std::int64_t getPointsForUser(const std::string& userId, GuildPointsCategory category) const;
        std::int64_t getTotalGuildPoints(std::optional<GuildPointsCategory> category = {}) const;
        OrderedMap<std::string, std::int64_t> getPointsPerUser(const CategoryFilter& categoryPredicate) const;
        // The best member with any points; the last of equals.
        std::optional<std::pair<std::string, std::int64_t>> getHighestUserScoreByCategory(
            GuildPointsCategory category) const;
        // The threshold is the caller's, so places that pass different ones may name the same user
        // differently.
        PointsSpecialization getPointsSpecializationForUser(const std::string& userId, int benchWarmerThreshold) const;
    };
    struct GuildChampionshipInstance {
        static void describe(TypeDescription<GuildChampionshipInstance>& type);
        std::string guildLeagueSeasonId, guildId;
        int place = 0, stageIndex = 0;
        LeagueProgression progression{};
        int pointsAdded = 0;
    };

    struct GuildMessageBase {
        static void describe(TypeDescription<GuildMessageBase>& type);
        // Makes the family polymorphic, so a message can be destroyed through a base pointer and
        // its kind found with dynamic_cast; no field here tells the kind.
        virtual ~GuildMessageBase() = default;
        std::string id;
        Instant expiresAt, sendTime;
    };
    struct GuildMessage : GuildMessageBase {
        static void describe(TypeDescription<GuildMessage>& type);
        std::string senderId, messageBody;
    };
    struct GuildApplicationMessage : GuildMessageBase {
        static void describe(TypeDescription<GuildApplicationMessage>& type);
        std::string applicantId;
    };
    struct GuildInvitationMessage : GuildMessageBase {
        static void describe(TypeDescription<GuildInvitationMessage>& type);
        std::string invitedUserId;
    };
    struct GuildUserKickMessage : GuildMessageBase {
        static void describe(TypeDescription<GuildUserKickMessage>& type);
        std::string guildId, kickingMemberId;
        // Held in the message, so it can be shown without finding the kicking member in the list
        // of members, where he need not be any more.
        GuildRole kickingMemberRole{};
    };

    std::string id, name, description;
    GuildSettings::GuildJoinMode joinMode{};
    std::vector<GuildMember> members;
    int minimumJoinDivisionId = 0;
    Instant createdTime, lastActivity;
    // The active season is kept apart in activeLeague, so code that wants every season has to
    // visit both.
    OrderedMap<std::string, GuildLeagueInstance> completedLeagues;  // by season id
    // Empty when the club has no active season, so test it before use.
    std::optional<GuildLeagueInstance> activeLeague;
    std::vector<PendingMembership> applications, invitations;
    // Pointers, because the kinds have fields of their own, which a vector of GuildMessageBase by
    // value would cut off.
    std::vector<std::shared_ptr<GuildMessageBase>> messages;
    int lastLeagueDivision = 0;
    std::string logo, pendingLogo;
    std::string location, chatChannelId;
    // Has the same element type as members, so only the list tells whether someone still belongs,
    // not the entry.
    std::vector<GuildMember> formerMembers;
    std::vector<std::string> kickedMembers;

    // Test the pointer before use. This is the way to learn whether someone belongs, as
    // getGuildMemberRole cannot tell a stranger from a plain member.
    const GuildMember* getGuildMember(const std::string& userId) const;
    // MEMBER fails each test of the form role > MEMBER in GuildMember, so a stranger gets none of
    // those rights.
    GuildRole getGuildMemberRole(const std::string& userId) const;  // MEMBER for a stranger too
    const GuildLeagueInstance* getGuildLeagueInstance(const std::string& guildLeagueSeasonId) const;
    // He has applied, or is invited.
    bool isUserMembershipPending(const std::string& userId) const;

    // A season in which the club had no part gives 0.
    std::int64_t getActiveLeaguePointsForUser(const std::string& userId) const;
    // Without a season, of the active one.
    std::int64_t getLeaguePointsForUser(const std::string& userId, const std::string& guildLeagueSeasonId) const;
    std::int64_t getSpecifiedLeaguePointsForUser(const std::string& userId,
                                                 const std::string& guildLeagueSeasonId) const;
    std::int64_t getAllLeaguePointsForUser(const std::string& userId) const;
    PointsSpecialization getActiveLeagueSpecializationForUser(const std::string& userId,
                                                              int benchWarmerThreshold) const;

private:
    void afterRead();
};

// Holds the number of members where GuildInfo holds the members themselves, so nothing about a
// single player can be asked of it.
struct GuildSummary {
    static void describe(TypeDescription<GuildSummary>& type);
    std::string id, name, description;
    GuildSettings::GuildJoinMode joinMode{};
    // GuildInfo calls its own field minimumJoinDivisionId, so code written for one form does not
    // fit the other.
    int memberCount = 0, minimumDivisionId = 0;
    Instant createdTime, lastActivity;
    int leagueDivision = 0, lastLeagueDivision = 0;
    std::string logo, location;
    OrderedMap<std::string, int> seasonPoints;  // by season id
    OrderedMap<std::string, GuildStats> stats;

    // Returns 64 bits although seasonPoints holds ints, so the result has room beyond the range of
    // a single season's value.
    std::int64_t points() const;
};
