// The smaller records that a user is made of.
#include <algorithm>

#include "engine/data/Culture.h"
#include "engine/data/NumberText.h"
#include "engine/types/EnumName.h"
#include "engine/types/TypeDescription.h"
#include "game/core/text/LocManager.h"
#include "game/online/models/AttributionData.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/CorvaneCupUserData.h"
#include "game/online/models/ExperimentUserData.h"
#include "game/online/models/GameplayStats.h"
#include "game/online/models/GlobalProgress.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/LeaderboardSidebandData.h"
#include "game/online/models/MessagingUserState.h"
#include "game/online/models/MysteryBoxUserData.h"
#include "game/online/models/PromoCodeUserData.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/TargetedAdsConsentState.h"
#include "game/online/models/TimedRewardData.h"
#include "game/online/models/TourEntry.h"
#include "game/online/models/UnlockData.h"
#include "game/online/models/UserMessageData.h"
#include "game/online/models/UserNotificationData.h"
#include "game/online/models/UserSummary.h"

// Ties the members of the user's smaller records to their names in JSON, and works out totals,
// names and filtered lists from what was read. A describe function registers the members of one
// type, and nested records have describe functions of their own. Where a record needs completing,
// describe also registers an afterRead hook, which relies on the fields being filled already.
// Totals are not stored but summed on demand from the bottom up: tour entries add up to a tour
// type's total, and those add up to the player's.
void GlobalProgress::describe(TypeDescription<GlobalProgress>& type) {
    // The key "virtual" is a reserved word in C++, so the member cannot share it; jsonName keeps
    // the two tied together.
    type.field("premium", &GlobalProgress::premium)
        .field("virtualCoins", &GlobalProgress::virtualCoins, jsonName("virtual"))
        .field("level", &GlobalProgress::level)
        .field("tickets", &GlobalProgress::tickets)
        .field("ticketMax", &GlobalProgress::ticketMax)
        .field("ticketsH2H", &GlobalProgress::ticketsH2H)
        .field("ticketsBattle", &GlobalProgress::ticketsBattle)
        .field("ticketsTournament", &GlobalProgress::ticketsTournament)
        .field("checkpointChallengeToken", &GlobalProgress::checkpointChallengeToken);
}

void ClientSettings::describe(TypeDescription<ClientSettings>& type) {
    // Three members differ from their JSON keys: tipsShown is "tipsCompleted",
    // lastSeenPurchaseRefillTooltip is "hasSeenPurchaseRefillAnim" and customizeCurrencySelected
    // is "customizeCurrencyBarOrder". The members can be renamed freely, but changing a key would
    // cut the client off from the settings already stored under it.
    type.field("tutorialStepData", &ClientSettings::tutorialStepData)
        .field("dontShowRateUs", &ClientSettings::dontShowRateUs)
        .field("rateUsCooldown", &ClientSettings::rateUsCooldown)
        .field("isReturningUser", &ClientSettings::isReturningUser)
        .field("facebookSocialMsgHandled", &ClientSettings::facebookSocialMsgHandled)
        .field("hasAttemptedBattle", &ClientSettings::hasAttemptedBattle)
        .field("hasAttemptedBattleDivision", &ClientSettings::hasAttemptedBattleDivision)
        .field("toursEntered", &ClientSettings::toursEntered)
        .field("challengesEntered", &ClientSettings::challengesEntered)
        .field("alertsSeen", &ClientSettings::alertsSeen)
        .field("achievementItemNotifsSeen", &ClientSettings::achievementItemNotifsSeen)
        .field("notificationsDisabled", &ClientSettings::notificationsDisabled)
        .field("perspectiveTutorialShowCount", &ClientSettings::perspectiveTutorialShowCount)
        .field("perspectiveTutorialShowThisMatch", &ClientSettings::perspectiveTutorialShowThisMatch)
        .field("perspectiveTutorialMatchCount", &ClientSettings::perspectiveTutorialMatchCount)
        .field("perspectiveTutorialCompleted", &ClientSettings::perspectiveTutorialCompleted)
        .field("showOnlineStatus", &ClientSettings::showOnlineStatus)
        .field("showFriendsPushNotifications", &ClientSettings::showFriendsPushNotifications)
        .field("showFriendsOnlinePushNotifications", &ClientSettings::showFriendsOnlinePushNotifications)
        .field("showFriendsOnlineInGameNotifications", &ClientSettings::showFriendsOnlineInGameNotifications)
        .field("tipsShown", &ClientSettings::tipsShown, jsonName("tipsCompleted"))
        .field("royaleSoonBannersSeen", &ClientSettings::royaleSoonBannersSeen)
        .field("perspectiveState", &ClientSettings::perspectiveState)
        .field("aimSensitivity", &ClientSettings::aimSensitivity)
        .field("hiddenTournamentIds", &ClientSettings::hiddenTournamentIds)
        .field("lastUserTimedGoalChallengeId", &ClientSettings::lastUserTimedGoalChallengeId)
        .field("lastUserTimedGoalEntryIndex", &ClientSettings::lastUserTimedGoalEntryIndex)
        .field("listOfCollectedGoals", &ClientSettings::listOfCollectedGoals)
        .field("shownToolTips", &ClientSettings::shownToolTips)
        .field("hasVisitedRoyale", &ClientSettings::hasVisitedRoyale)
        .field("viewedNewCues", &ClientSettings::viewedNewCues)
        .field("viewedUpgradableCueLevels", &ClientSettings::viewedUpgradableCueLevels)
        .field("firstTimeCueUnlock", &ClientSettings::firstTimeCueUnlock)
        .field("hasSeenHDMsg", &ClientSettings::hasSeenHDMsg)
        .field("useOpponentStickLocation", &ClientSettings::useOpponentStickLocation)
        .field("useTopAccuracyMeterLocation", &ClientSettings::useTopAccuracyMeterLocation)
        .field("useHd", &ClientSettings::useHd)
        .field("isTutorialFinished", &ClientSettings::isTutorialFinished)
        .field("lastSeenLockedLevel", &ClientSettings::lastSeenLockedLevel)
        .field("oldFriendsList", &ClientSettings::oldFriendsList)
        .field("newFriends", &ClientSettings::newFriends)
        .field("newFriendRequests", &ClientSettings::newFriendRequests)
        .field("viewedIds", &ClientSettings::viewedIds)
        .field("tooltipValues", &ClientSettings::tooltipValues)
        .field("favoriteCueBalls", &ClientSettings::favoriteCueBalls)
        .field("flags", &ClientSettings::flags)
        .field("keyValues", &ClientSettings::keyValues)
        .field("newFriendsHash", &ClientSettings::newFriendsHash)
        .field("lastSeenUserCheckpointChallenges", &ClientSettings::lastSeenUserCheckpointChallenges)
        .field("lastSeenCheckpointChallengeTokens", &ClientSettings::lastSeenCheckpointChallengeTokens)
        .field("lastSeenH2HChallengePoints", &ClientSettings::lastSeenH2HChallengePoints)
        .field("lastSeenH2HChallengeToolTip", &ClientSettings::lastSeenH2HChallengeToolTip)
        .field("hasSeenH2HChallenge", &ClientSettings::hasSeenH2HChallenge)
        .field("lastSeenPurchaseRefillTooltip", &ClientSettings::lastSeenPurchaseRefillTooltip,
               jsonName("hasSeenPurchaseRefillAnim"))
        .field("singleSendAnalyticsEvents", &ClientSettings::singleSendAnalyticsEvents)
        .field("analytics", &ClientSettings::analytics)
        .field("customizeCurrencySelected", &ClientSettings::customizeCurrencySelected,
               jsonName("customizeCurrencyBarOrder"));
}

void ClientSettings::Analytics::describe(TypeDescription<Analytics>& type) {
    type.field("purchaseServiceTransactionsSucceeded", &Analytics::purchaseServiceTransactionsSucceeded);
}

bool ClientSettings::isKeyValuesEqual(const std::string& key, const std::string& text) const {
    // The lookup gives null for a key that was never stored, so the test for null must come before
    // the comparison; such a key equals no text, not even an empty one. The text is wrapped in a
    // JsonValue because the stored values are of that type.
    const JsonValue* const stored = keyValues.find(key);
    return stored && *stored == JsonValue(text);
}

void describe(EnumDescription<AchievementBadgeType>& type) {
    using enum AchievementBadgeType;
    // A C++ name cannot begin with a digit, hence the underscore in names such as _500H2HWins. The
    // text carries the same underscore, so the data must have it too. The texts are the contract
    // with the data: an enumerator may be renamed, its text may not.
    type.value("playedgamefor1year", playedgamefor1year)
        .value("playedgamefor2years", playedgamefor2years)
        .value("playedgamefor3years", playedgamefor3years)
        .value("_500H2HWins", _500H2HWins)
        .value("_500H2HWins_Fastbreak", _500H2HWins_Fastbreak)
        .value("_1000H2HWins", _1000H2HWins)
        .value("_1000H2HWins_Fastbreak", _1000H2HWins_Fastbreak)
        .value("_2000H2HWins", _2000H2HWins)
        .value("_2000H2HWins_Fastbreak", _2000H2HWins_Fastbreak)
        .value("battleRoyale1stplacewin", battleRoyale1stplacewin)
        .value("battleRoyale10Top10wins", battleRoyale10Top10wins)
        .value("reachedVeteranDivision", reachedVeteranDivision)
        .value("reachedProDivision", reachedProDivision)
        .value("reachedTourProDivision", reachedTourProDivision)
        .value("reachedTour4", reachedTour4)
        .value("reachedTour5", reachedTour5)
        .value("reachedTour6", reachedTour6)
        .value("reachedTour7", reachedTour7)
        .value("reachedTour8", reachedTour8)
        .value("reachedTour9", reachedTour9)
        .value("fastBreakReachedTour4", fastBreakReachedTour4)
        .value("fastBreakReachedTour5", fastBreakReachedTour5)
        .value("fastBreakReachedTour6", fastBreakReachedTour6)
        .value("fastBreakReachedTour7", fastBreakReachedTour7)
        .value("fastBreakReachedTour8", fastBreakReachedTour8)
        .value("fastBreakReachedTour9", fastBreakReachedTour9)
        .value("completeCueSchool", completeCueSchool);
}

void UserSummary::describe(TypeDescription<UserSummary>& type) {
    // Only what is listed here comes from JSON. The player's totals over all tours are not among
    // the fields: getAllTourTrophies and its neighbours compute them from tourStats at each call.
    type.field("id", &UserSummary::id)
        .field("globalProgress", &UserSummary::globalProgress)
        .field("dateJoined", &UserSummary::dateJoined)
        .field("division", &UserSummary::division)
        .field("battleFinalRoundsReached", &UserSummary::battleFinalRoundsReached)
        .field("battleAttempts", &UserSummary::battleAttempts)
        .field("battleWins", &UserSummary::battleWins)
        .field("battleWinsAbove25", &UserSummary::battleWinsAbove25)
        .field("battleChallengeHighScores", &UserSummary::battleChallengeHighScores)
        .field("gameplayStats", &UserSummary::gameplayStats)
        .field("soloTotalStarsEarned", &UserSummary::soloTotalStarsEarned)
        .field("solo3StarWinsFirstTry", &UserSummary::solo3StarWinsFirstTry)
        .field("tournamentStats", &UserSummary::tournamentStats)
        .field("achievementBadges", &UserSummary::achievementBadges)
        .field("corvaneCupEntries", &UserSummary::corvaneCupEntries)
        .field("guildId", &UserSummary::guildId)
        .field("allowGuildInvitations", &UserSummary::allowGuildInvitations)
        .field("userGuildSummary", &UserSummary::userGuildSummary)
        .field("tableBadges", &UserSummary::tableBadges)
        .field("totalCueBallsUsed", &UserSummary::totalCueBallsUsed)
        .field("tourStats", &UserSummary::tourStats)
        .field("soloLevelsComplete", &UserSummary::soloLevelsComplete);
}

void UserSummary::TourStats::describe(TypeDescription<TourStats>& type) {
    // maxTotalTrophies is taken as it was sent, while totalTrophies() is summed from tourEntries.
    // Changing an entry therefore moves the second and leaves the first as it was.
    type.field("tourEntries", &TourStats::tourEntries)
        .field("coinsWon", &TourStats::coinsWon)
        .field("h2hGamePlayed", &TourStats::h2hGamePlayed)
        .field("h2hGamesWon", &TourStats::h2hGamesWon)
        .field("h2hLongestWinningStreak", &TourStats::h2hLongestWinningStreak)
        .field("h2hLongestLosingStreak", &TourStats::h2hLongestLosingStreak)
        .field("h2hCurrentStreak", &TourStats::h2hCurrentStreak)
        .field("maxTotalTrophies", &TourStats::maxTotalTrophies)
        .field("h2hCurrentEloRating", &TourStats::h2hCurrentEloRating)
        .field("h2hMaxEloRating", &TourStats::h2hMaxEloRating)
        .field("h2hMinEloRating", &TourStats::h2hMinEloRating);
}

void UserSummary::TournamentBadge::describe(TypeDescription<TournamentBadge>& type) {
    using Record = TournamentBadge;
    // The division of a badge is missing here on purpose of the format: it is the key of the map
    // that holds the badge, and TournamentStats::afterRead copies it into each one.
    type.field("rank", &Record::rank)
        .field("score", &Record::score)
        .field("imageUrl", &Record::imageUrl)
        .field("dateAwarded", &Record::dateAwarded);
}

void UserSummary::TournamentStats::describe(TypeDescription<TournamentStats>& type) {
    using Record = TournamentStats;
    // The hook belongs with topBadges and recentBadges. Without it the badges would be read
    // correctly but would not know their division, which only the map keys tell.
    type.field("roundsStarted", &Record::roundsStarted)
        .field("roundsCompleted", &Record::roundsCompleted)
        .field("tournamentsEntered", &Record::tournamentsEntered)
        .field("singleRoundTournamentsCompleted", &Record::singleRoundTournamentsCompleted)
        .field("multiRoundTournamentsCompleted", &Record::multiRoundTournamentsCompleted)
        .field("top10finishes", &Record::top10finishes)
        .field("tournamentsWon", &Record::tournamentsWon)
        .field("coinsWon", &Record::coinsWon)
        .field("topBadges", &Record::topBadges)
        .field("recentBadges", &Record::recentBadges)
        .afterRead(&Record::afterRead);
}

void UserSummary::TournamentBannerSummary::describe(TypeDescription<TournamentBannerSummary>& type) {
    type.field("templateId", &TournamentBannerSummary::templateId);
}

void UserSummary::UserGuildSummary::describe(TypeDescription<UserGuildSummary>& type) {
    type.field("leagueRecords", &UserGuildSummary::leagueRecords);
}

void UserSummary::UserGuildSummary::GuildLeagueRecord::describe(TypeDescription<GuildLeagueRecord>& type) {
    using Record = GuildLeagueRecord;
    // The division and rank belong to this one league, named by id, and guildId tells which guild
    // the record is about, so records of several guilds can stand in one collection.
    type.field("id", &Record::id)
        .field("guildId", &Record::guildId)
        .field("completedLeagueWithGuild", &Record::completedLeagueWithGuild)
        .field("division", &Record::division)
        .field("rank", &Record::rank)
        .field("leagueEnd", &Record::leagueEnd);
}

// Adds up the trophies held now in each tour entry, not their maximum: entries with 120 and 80
// trophies give 200. Nothing is cached, so the result follows tourEntries at once.
int UserSummary::TourStats::totalTrophies() const { return sumOf(tourEntries, &TourEntry::trophies); }

// Hands each map key down to the badges stored under it, so that a badge still knows its division
// once it is taken out of the map. Running it again does no harm, as it writes the same keys.
void UserSummary::TournamentStats::afterRead() {
    // The list holds pointers because an initializer list copies its elements and makes them
    // const; the divisions have to be written into the members themselves.
    for (auto* const lists : {&topBadges, &recentBadges})
        for (auto& [division, badges] : *lists)
            for (TournamentBadge& badge : badges) badge.division = division;
}

// Works over two levels: sumOf calls totalTrophies on each element of tourStats, and that adds up
// the element's own entries. Two elements with 200 and 50 trophies give 250.
int UserSummary::getAllTourTrophies() const { return sumOf(tourStats, &TourStats::totalTrophies); }
// Adds the separate maximums of the elements, which need not have been reached at the same time.
// With maximums of 300 and 200 it gives 500, even if the player never held 500 at once.
int UserSummary::getMaxTourTrophies() const { return sumOf(tourStats, &TourStats::maxTotalTrophies); }
int UserSummary::getAllTourGamesPlayed() const { return sumOf(tourStats, &TourStats::h2hGamePlayed); }
int UserSummary::getAllTourWins() const { return sumOf(tourStats, &TourStats::h2hGamesWon); }

// Gives the wins as a share of all games played, not of the losses: 30 wins in 40 games give 0.75,
// where wins against losses would give 3.
float UserSummary::getWinLossRatio() const {
    // A player without games is divided by 1 instead of 0, so the result is 0 and not NaN. The
    // casts come before the division because whole numbers would cut 30 / 40 down to 0.
    return static_cast<float>(getAllTourWins()) / static_cast<float>(std::max(getAllTourGamesPlayed(), 1));
}

void GameplayStats::describe(TypeDescription<GameplayStats>& type) {
    type.field("ballsPocketed", &GameplayStats::ballsPocketed)
        .field("ballsPocketedOnBreak", &GameplayStats::ballsPocketedOnBreak)
        .field("ballsPocketedMaxStreak", &GameplayStats::ballsPocketedMaxStreak)
        .field("ballsPocketedStreak", &GameplayStats::ballsPocketedStreak)
        .field("ballsPocketedMaxOnSameShot", &GameplayStats::ballsPocketedMaxOnSameShot)
        .field("bankShots", &GameplayStats::bankShots)
        .field("scratches", &GameplayStats::scratches)
        .field("fouls", &GameplayStats::fouls)
        .field("kickShots", &GameplayStats::kickShots)
        .field("comboShots", &GameplayStats::comboShots)
        .field("caromShots", &GameplayStats::caromShots)
        .field("eightBallsSunk", &GameplayStats::eightBallsSunk)
        .field("krellShots", &GameplayStats::krellShots);
}

void TourEntry::describe(TypeDescription<TourEntry>& type) {
    // The tour number is kept in the entry as well as being its key in TourData::entries. Code
    // that adds an entry must set both; getTourEntry does so.
    type.field("tour", &TourEntry::tour)
        .field("trophies", &TourEntry::trophies)
        .field("wins", &TourEntry::wins)
        .field("losses", &TourEntry::losses)
        .field("maxTrophies", &TourEntry::maxTrophies)
        .field("firstAttemptDate", &TourEntry::firstAttemptDate)
        .field("unlocked", &TourEntry::unlocked);
}

void H2HUserData::describe(TypeDescription<H2HUserData>& type) {
    // The tours are kept by TourType, and a type may be absent. Read them through getTour, which
    // covers that case, rather than by looking into the map directly.
    type.field("activeMatch", &H2HUserData::activeMatch)
        .field("tours", &H2HUserData::tours)
        .field("eightballModeUnlocked", &H2HUserData::eightballModeUnlocked);
}

void H2HUserData::ActiveMatchData::describe(TypeDescription<ActiveMatchData>& type) {
    using Record = ActiveMatchData;
    type.field("matchConfigId", &Record::matchConfigId)
        .field("matchToken", &Record::matchToken)
        .field("escrow", &Record::escrow)
        .field("consumedCueBallId", &Record::consumedCueBallId);
}

void H2HUserData::TourData::describe(TypeDescription<TourData>& type) {
    // The streaks and the rating are taken as sent, but trophies, wins and losses have no total
    // here: the getTotal methods add them up from entries.
    type.field("entries", &TourData::entries)
        .field("longestWinningStreak", &TourData::longestWinningStreak)
        .field("longestLosingStreak", &TourData::longestLosingStreak)
        .field("currentStreak", &TourData::currentStreak)
        .field("ratingData", &TourData::ratingData)
        .field("winsPerLastFiveGames", &TourData::winsPerLastFiveGames)
        .field("winsPerLastFifteenGames", &TourData::winsPerLastFifteenGames);
}

void H2HUserData::TourData::H2HRatingData::describe(TypeDescription<H2HRatingData>& type) {
    type.field("eloRating", &H2HRatingData::eloRating)
        .field("maxEloRating", &H2HRatingData::maxEloRating)
        .field("minEloRating", &H2HRatingData::minEloRating);
}

int H2HUserData::TourData::getTotalTrophies() const { return sumOf(entries, &TourEntry::trophies); }
// Sums the best of each entry, so it can be higher than any total the player had at one time.
// Entries now at 120 and 40 with maximums of 150 and 60 give 210 here and 160 from
// getTotalTrophies.
int H2HUserData::TourData::getTotalMaxTrophies() const { return sumOf(entries, &TourEntry::maxTrophies); }
int H2HUserData::TourData::getTotalWins() const { return sumOf(entries, &TourEntry::wins); }
int H2HUserData::TourData::getTotalLosses() const { return sumOf(entries, &TourEntry::losses); }

int H2HUserData::TourData::getNumberOfToursAttempted() const {
    // The lambda answers true or false, which adds up as 1 or 0, so the sum is a count. An entry
    // that exists or is unlocked but has no result is left out: 3 wins, 2 losses and an unplayed
    // entry count as 2 tours.
    return sumOf(entries, [](const TourEntry& entry) { return entry.wins > 0 || entry.losses > 0; });
}

// Finds the entry for a tour and creates it if there is none, so merely asking changes the record.
// The reference leads into entries: writing through it alters this record, and it must not be kept
// longer than the record lives. To look without adding, use find as getTotalAttemptsForLevel does.
TourEntry& H2HUserData::TourData::getTourEntry(int tour) {
    // The test has to come first, because indexing already creates the entry. A new one gets its
    // own number here, so that entry.tour and its key agree; an existing one is left as it is.
    if (!entries.contains(tour)) entries[tour].tour = tour;
    return entries[tour];
}

// Three kinds of answer: -1 when there is no entry for the level, 0 when there is one that does
// not count as attempted yet, and otherwise the number of plays. Callers must test for -1 before
// adding or comparing.
int H2HUserData::TourData::getTotalAttemptsForLevel(int level) const {
    // Uses find and not getTourEntry, since a query must not add an entry; this is also what lets
    // the method be const.
    const TourEntry* const entry = entries.find(level);
    if (!entry) return -1;
    // The first tour counts only from its second play. In tour 1 a single play gives 0 and two
    // plays give 2, whereas in tour 3 a single play gives 1.
    return entry->tour == 1 && entry->getTotalPlays() < 2 ? 0 : entry->getTotalPlays();
}

const H2HUserData::TourData& H2HUserData::getTour(TourType type) const {
    // One empty record serves every type that is absent. It is static because the method returns a
    // reference, which would dangle if it led to a local object, and const because all callers
    // share it. Callers therefore need no null check, but cannot tell an absent type from an empty
    // one.
    static const TourData none;
    const TourData* const found = tours.find(type);
    return found ? *found : none;
}

// Covers whatever types are in the map, by adding the totals that each TourData sums from its
// entries.
int H2HUserData::getAllTourTrophies() const { return sumOf(tours, &TourData::getTotalTrophies); }
int H2HUserData::getAllTourMaxTrophies() const { return sumOf(tours, &TourData::getTotalMaxTrophies); }
int H2HUserData::getAllTourWins() const { return sumOf(tours, &TourData::getTotalWins); }
int H2HUserData::getAllTourLosses() const { return sumOf(tours, &TourData::getTotalLosses); }

// Counts just these two types, unlike getAllTourTrophies. With 100 in fastbreak, 60 in eightball
// and 40 under a further type, this gives 160 and the other 200. A type without data adds what the
// empty record of getTour holds.
int H2HUserData::getTotalTrophies() const {
    return getTour(TourType::fastbreak).getTotalTrophies() + getTour(TourType::eightball).getTotalTrophies();
}

void CorvaneCupEntry::describe(TypeDescription<CorvaneCupEntry>& type) {
    using Record = CorvaneCupEntry;
    // The start and end times and the three ranks are more than display data: filtered uses them
    // to decide whether an entry is listed and where.
    type.field("corvaneCupId", &Record::corvaneCupId)
        .field("corvaneCupInstanceId", &Record::corvaneCupInstanceId)
        .field("startDate", &Record::startDate)
        .field("endTime", &Record::endTime)
        .field("bracket", &Record::bracket)
        .field("corvaneCupRank", &Record::corvaneCupRank)
        .field("corvaneCupScore", &Record::corvaneCupScore)
        .field("tournamentRank", &Record::tournamentRank)
        .field("tournamentScore", &Record::tournamentScore)
        .field("battleRank", &Record::battleRank)
        .field("battleScore", &Record::battleScore)
        .field("rewardDefnIds", &Record::rewardDefnIds)
        .field("logoImageUrl", &Record::logoImageUrl)
        .field("toasterImageUrl", &Record::toasterImageUrl)
        .field("dateJoined", &Record::dateJoined)
        .field("cohortSize", &Record::cohortSize);
}

void CorvaneCupUserData::describe(TypeDescription<CorvaneCupUserData>& type) {
    // There may be no active entry, so it has to be tested before use. It is kept apart from the
    // completed ones, and combineActiveAndCompletedEntries joins the two.
    type.field("activeEntry", &CorvaneCupUserData::activeEntry)
        .field("completedEntries", &CorvaneCupUserData::completedEntries);
}

std::string CorvaneCupEntry::idBase() const { return idBaseOf(corvaneCupId); }

// Takes the number from the id: a base of "corvaneCup.12" has 13 characters, the prefix takes 11,
// and "12" is read as 12. The result is 0 when nothing follows the prefix or the rest is not a
// number. Only the length is tested, so the base is expected to begin with the prefix.
int CorvaneCupEntry::cupNumber() const {
    constexpr std::string_view prefix = "corvaneCup.";
    const std::string base = idBase();
    int number = 0;
    // The length is tested first because substr throws when it starts beyond the end of the text.
    // A failed parse gives the literal 0, whatever it may have left in number.
    return base.size() > prefix.size() && parseNumber(base.substr(prefix.size()), number) ? number : 0;
}

std::string CorvaneCupEntry::cupName(const std::string& key) const {
    // The key picks one of several texts about the cup, each of which can use the number as "num".
    // If the id holds no number, the text is filled with 0.
    return localized("corvaneCup." + key, {{"num", std::to_string(cupNumber())}});
}

std::string CorvaneCupEntry::localizedBracketName(CorvaneCupBracket bracket) {
    // The text key is built from the name of the enumerator in lower case, so one named Gold would
    // need "corvaneCup.bracket-gold". A new or renamed bracket needs a text under the matching
    // key.
    return localized("corvaneCup.bracket-" + toLower(enumName(bracket)));
}

// Takes the list by value and works on that copy, so the caller's entries keep their order and
// number. A caller that no longer needs its list can move it in.
std::vector<CorvaneCupEntry> CorvaneCupEntry::filtered(std::vector<CorvaneCupEntry> entries, Instant now) {
    // An entry goes only if it is over and has no rank at all. One rank above 0 is enough to keep
    // it, and one still running stays even without a rank. An end time equal to now counts as
    // over.
    std::erase_if(entries, [&](const CorvaneCupEntry& entry) {
        return entry.endTime <= now && entry.corvaneCupRank <= 0 && entry.battleRank <= 0 && entry.tournamentRank <= 0;
    });
    // Puts the latest start first. The sort is stable, so entries that started at the same time
    // keep the order they came in and the list does not shuffle between calls.
    std::ranges::stable_sort(entries, std::greater(), &CorvaneCupEntry::startDate);
    return entries;
}

std::vector<CorvaneCupEntry> CorvaneCupUserData::combineActiveAndCompletedEntries(Instant now) const {
    std::vector<CorvaneCupEntry> entries = filteredCompletedEntries(now);
    // The active entry is added after the filtering and sorting, so it is first whatever its start
    // date, and it stays even if it has ended without a rank. The list holds a copy of it; changes
    // there do not reach activeEntry.
    if (activeEntry) entries.insert(entries.begin(), *activeEntry);
    return entries;
}

void GuildUserData::describe(TypeDescription<GuildUserData>& type) {
    // The hook removes null elements from messages after reading. The other collections are left
    // as they were read.
    type.field("activeGuild", &GuildUserData::activeGuild)
        .field("invitations", &GuildUserData::invitations)
        .field("messages", &GuildUserData::messages)
        .field("applications", &GuildUserData::applications)
        .field("dismissedMessages", &GuildUserData::dismissedMessages)
        .field("guildRecords", &GuildUserData::guildRecords)
        .afterRead(&GuildUserData::afterRead);
}

void GuildUserData::PendingMembership::describe(TypeDescription<PendingMembership>& type) {
    type.field("guildId", &PendingMembership::guildId)
        .field("expiresAt", &PendingMembership::expiresAt)
        .field("sendTime", &PendingMembership::sendTime);
}

void GuildUserData::PendingInvitation::describe(TypeDescription<PendingInvitation>& type) {
    // The base brings in guildId, expiresAt and sendTime, so an invitation is read with five
    // fields. A field added to PendingMembership reaches invitations without a change here.
    type.base<PendingMembership>()
        .field("invitingUserId", &PendingInvitation::invitingUserId)
        .field("invitingUserRole", &PendingInvitation::invitingUserRole);
}

void GuildUserData::GuildRecord::describe(TypeDescription<GuildRecord>& type) {
    type.field("leagueRecords", &GuildRecord::leagueRecords)
        .field("activeGuildLeagueSeasonId", &GuildRecord::activeGuildLeagueSeasonId);
}

void GuildUserData::GuildRecord::LeagueRecord::describe(TypeDescription<LeagueRecord>& type) {
    type.field("guildLeagueSeasonId", &LeagueRecord::guildLeagueSeasonId)
        .field("guildLeagueId", &LeagueRecord::guildLeagueId)
        .field("completedSeasonWithGuild", &LeagueRecord::completedSeasonWithGuild)
        .field("division", &LeagueRecord::division)
        .field("rank", &LeagueRecord::rank);
}

// Lets later code walk the messages without testing each one for null. Anything that adds to the
// list afterwards has to keep that rule itself.
void GuildUserData::afterRead() { dropNulls(messages); }

void describe(EnumDescription<TargetedAdsConsentCode>& type) {
    using enum TargetedAdsConsentCode;
    type.value("None", None)
        .value("Basic", Basic)
        .value("TargetedAds", TargetedAds)
        .value("TargetedAdsCCPA", TargetedAdsCCPA);
}

void TargetedAdsConsentState::describe(TypeDescription<TargetedAdsConsentState>& type) {
    using Record = TargetedAdsConsentState;
    // allow has three states: yes, no and not answered. consentedToTargetedAds treats the last as
    // no, so code that must tell a refusal from a missing answer has to read allow directly.
    type.field("allow", &Record::allow)
        .field("requiresCCPAPolicy", &Record::requiresCCPAPolicy)
        .field("requiresGDPRPolicy", &Record::requiresGDPRPolicy)
        .field("requiresGDPRModal", &Record::requiresGDPRModal)
        .field("targetedAdsConsentCode", &Record::targetedAdsConsentCode);
}

// Answers yes only if allow holds true and the case for the modal does not apply. Every doubtful
// case ends in no: an empty allow gives false, whatever the policies say.
bool TargetedAdsConsentState::consentedToTargetedAds() const {
    // The modal case needs both GDPR flags set and the CCPA one clear. Then the result is false
    // even when allow is true; with the CCPA flag set as well, allow decides again.
    const bool isAskedInModal = requiresGDPRPolicy && requiresGDPRModal && !requiresCCPAPolicy;
    return !isAskedInModal && allow.value_or(false);
}

void AttributionData::describe(TypeDescription<AttributionData>& type) {
    type.field("campaign", &AttributionData::campaign).field("countryCode", &AttributionData::countryCode);
}

void ExperimentUserData::describe(TypeDescription<ExperimentUserData>& type) {
    type.field("cohorts", &ExperimentUserData::cohorts);
}

void ExperimentUserData::CohortData::describe(TypeDescription<CohortData>& type) {
    type.field("cohortId", &CohortData::cohortId)
        .field("data", &CohortData::data)
        .field("lastUpdated", &CohortData::lastUpdated);
}

void MessagingUserState::describe(TypeDescription<MessagingUserState>& type) {
    type.field("id", &MessagingUserState::id)
        .field("nextDisplayTime", &MessagingUserState::nextDisplayTime)
        .field("timesSeen", &MessagingUserState::timesSeen);
}

void UserMessageItem::describe(TypeDescription<UserMessageItem>& type) {
    using Record = UserMessageItem;
    // isPlainText starts out false, so a message that comes without it is taken to have markup in
    // its description.
    type.field("id", &Record::id)
        .field("name", &Record::name)
        .field("timestamp", &Record::timestamp)
        .field("iconURL", &Record::iconURL)
        .field("header", &Record::header)
        .field("description", &Record::description)
        .field("isPlainText", &Record::isPlainText)
        .field("category", &Record::category);
}

void UserMessageData::describe(TypeDescription<UserMessageData>& type) {
    type.field("messages", &UserMessageData::messages);
}

void UnlockData::describe(TypeDescription<UnlockData>& type) {
    type.field("unlockedRequirementSets", &UnlockData::unlockedRequirementSets);
}

void GameNotification::describe(TypeDescription<GameNotification>& type) {
    using Record = GameNotification;
    // Each key of meta leads to a list of texts, so even a single value has to be sent and read as
    // a list.
    type.field("type", &Record::type)
        .field("meta", &Record::meta)
        .field("scheduledTime", &Record::scheduledTime)
        .field("whenEarly", &Record::whenEarly)
        .field("whenLate", &Record::whenLate)
        .field("body", &Record::body);
}

void UserNotificationData::describe(TypeDescription<UserNotificationData>& type) {
    using Record = UserNotificationData;
    // These times are plain instants and not optional ones. A time that was not sent is thus a
    // default Instant, which code must not mistake for a real click or edit.
    type.field("fullList", &Record::fullList)
        .field("userDisabledNotifications", &Record::userDisabledNotifications)
        .field("notificationsDelivered", &Record::notificationsDelivered)
        .field("lastNotificationClicked", &Record::lastNotificationClicked)
        .field("maxNotificationsIn24Hours", &Record::maxNotificationsIn24Hours)
        .field("lastUserEdit", &Record::lastUserEdit);
}

void PromoCodeEntry::describe(TypeDescription<PromoCodeEntry>& type) {
    type.field("codeId", &PromoCodeEntry::codeId)
        .field("lastClaimed", &PromoCodeEntry::lastClaimed)
        .field("totalClaims", &PromoCodeEntry::totalClaims);
}

void PromoCodeUserData::describe(TypeDescription<PromoCodeUserData>& type) {
    type.field("claimHistory", &PromoCodeUserData::claimHistory);
}

void TimedRewardData::describe(TypeDescription<TimedRewardData>& type) {
    type.field("timers", &TimedRewardData::timers);
}

void TimedRewardData::TimerData::describe(TypeDescription<TimerData>& type) {
    type.field("nextClaimTime", &TimerData::nextClaimTime)
        .field("lastClaimTime", &TimerData::lastClaimTime)
        .field("numClaims", &TimerData::numClaims);
}

void MysteryBoxEntry::describe(TypeDescription<MysteryBoxEntry>& type) {
    using Record = MysteryBoxEntry;
    type.field("id", &Record::id)
        .field("openTime", &Record::openTime)
        .field("locked", &Record::locked)
        .field("slotIndex", &Record::slotIndex)
        .field("bagType", &Record::bagType)
        .field("tier", &Record::tier)
        .field("numCueCards", &Record::numCueCards)
        .field("canAnimateHeaders", &Record::canAnimateHeaders);
}

void MysteryBoxUserData::describe(TypeDescription<MysteryBoxUserData>& type) {
    // The bronze bag has a key of its own and is not read as part of entries, so code that goes
    // through all the boxes has to look at both.
    type.field("entries", &MysteryBoxUserData::entries).field("bronzeBag", &MysteryBoxUserData::bronzeBag);
}

void LeaderboardSidebandData::describe(TypeDescription<LeaderboardSidebandData>& type) {
    // User has no member of this type, so reading a User does not fill it; whoever receives this
    // record has to keep it.
    type.field("leaderboardId", &LeaderboardSidebandData::leaderboardId)
        .field("userEntry", &LeaderboardSidebandData::userEntry)
        .field("totalEntries", &LeaderboardSidebandData::totalEntries);
}
