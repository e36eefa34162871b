/*
 * Fills events with facts about the current player, his wallet, progress and device. Each event
 * gets the common fields; a UserUpdateEvent gets the profile fields too, and a separate call adds
 * the summary totals. The fields set here go in through addIfMissing, so what the poster has set
 * wins, and of two calls giving the same field the first one counts. Both entry points leave the
 * event as it is when nobody is logged in.
 */
#include "game/features/analytics/service/UserFields.h"

#include "engine/app/Application.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/GameAnalyticsUtils.h"
#include "game/features/battles/api/BattleUserData.h"
#include "game/features/campaign/api/CampaignUserData.h"
#include "game/features/friends/api/FriendServiceApi.h"
#include "game/features/friends/api/ReferralUserData.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/features/tournaments/api/TournamentUserData.h"
#include "game/online/Current.h"
#include "game/online/accounts/FacebookServiceApi.h"
#include "game/online/models/GuildUserData.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/User.h"

namespace {

using GameAnalyticsUtils::Key, GameAnalyticsUtils::Word, GameAnalyticsUtils::UserValue;

std::string orElse(const std::string& text, const char* whenEmpty) { return text.empty() ? whenEmpty : text; }

// The test sees the value of each map entry, not its key. An empty map gives 0.
template<class Map, class Test>
int countValues(const Map& map, Test test) {
    return static_cast<int>(std::ranges::count_if(map, [&](const auto& entry) { return test(entry.second); }));
}

// Despite the name it gives the Facebook user id. No service or no login gives none, while a login
// with an empty id gives the word for unknown, so the two cases stay distinct.
std::optional<std::string> facebookName() try {
    auto* const facebook = ServiceLocator::safeGetService<FacebookServiceApi>();
    if (!facebook || !facebook->isLoggedIn(std::nullopt)) return std::nullopt;
    return orElse(facebook->getLoggedInUser().userId, Word::UNKNOWN);
} catch (const Exception&) {  // it has no configuration yet
    return std::nullopt;
}

// The caller picks the name of the session field, as a profile and an ordinary event file the same
// session id under different names. The user's progress and guild data are dereferenced unchecked
// and must be present.
void addCommonFields(AnalyticsEvent& event, const User& user, const char* sessionKey) {
    const DeviceFacts& facts = application().facts;
    event.addIfMissing({{Key::UID, user.id},
                        {Key::PLATFORM, CoreAnalyticsUtils::getPlatformString()},
                        {Key::PLAYER_NAME, orElse(user.username, Word::NULL_VALUE)},
                        {Key::PLAYER_DEVICE_NAME, facts.deviceName},
                        {Key::PLAYER_DEVICE_MODEL, facts.deviceModel},
                        {Key::PLAYER_DEVICE_TYPE, facts.deviceType},
                        {sessionKey, orElse(user.activeSessionId, Word::NONE)}});
    // An unknown joining date leaves the field out instead of sending a placeholder.
    if (user.dateJoined) event.addIfMissing(Key::DATE_JOINED, TimeUtil::instantToSimpleISO8601Format(*user.dateJoined));
    const GlobalProgress& wallet = *user.globalProgress;
    event.addIfMissing({{UserValue::WALLET_PC, wallet.premium},
                        {UserValue::WALLET_VC, wallet.virtualCoins},
                        {UserValue::WALLET_TICKETS, wallet.tickets},
                        {UserValue::WALLET_TICKETS_H2H, wallet.ticketsH2H},
                        {UserValue::WALLET_ENERGY, wallet.checkpointChallengeToken},
                        {UserValue::FACEBOOK_NAME, facebookName()},
                        {UserValue::GUILD_ID, user.guildUserData->activeGuild.value_or("NOT SET")}});
    // Without the friend service the field is missing, which differs from a count of 0 for a
    // player who has no friends.
    if (const auto* const friends = ServiceLocator::safeGetService<FriendServiceApi>())
        event.addIfMissing(UserValue::FRIEND_COUNT, static_cast<int>(friends->getFriendUserIds().size()));
}

void addTourFields(AnalyticsEvent& event, const H2HUserData& tours) {
    const auto &eightBall = tours.getTour(TourType::eightball), &fastBreak = tours.getTour(TourType::fastbreak);
    const auto isUnlocked = [](const TourEntry& entry) { return entry.unlocked; };
    // The H2H totals and TOTAL_TROPHIES come from all tours together, not from the sum of the two
    // read above. The two MAX fields are counts of unlocked entries: with 3 of 5 unlocked the
    // value is 3, whichever ones they are.
    event.addIfMissing({{UserValue::TOTAL_8BALL_WINS, eightBall.getTotalWins()},
                        {UserValue::TOTAL_8BALL_LOSSES, eightBall.getTotalLosses()},
                        {UserValue::TOTAL_FASTBREAK_WINS, fastBreak.getTotalWins()},
                        {UserValue::TOTAL_FASTBREAK_LOSSES, fastBreak.getTotalLosses()},
                        {UserValue::TOTAL_H2H_WINS, tours.getAllTourWins()},
                        {UserValue::TOTAL_H2H_LOSSES, tours.getAllTourLosses()},
                        {UserValue::TOTAL_8BALL_TROPHIES, eightBall.getTotalTrophies()},
                        {UserValue::TOTAL_TROPHIES, tours.getAllTourTrophies()},
                        {UserValue::MAX_8BALL_TOUR_UNLOCKED, countValues(eightBall.entries, isUnlocked)},
                        {UserValue::MAX_FASTBREAK_TOUR_UNLOCKED, countValues(fastBreak.entries, isUnlocked)}});
}

// Battle, H2H, league and referral data must all be present, since they are dereferenced without a
// check.
void addProfileFields(AnalyticsEvent& event, const User& user) {
    const BattleUserData& battles = *user.battleUserData;
    const int completed = static_cast<int>(battles.completedEntries.size());
    // Entered battles are the running and the finished ones together: 2 active and 5 completed
    // give 7 entered and 5 complete.
    event.addIfMissing({{UserValue::TOTAL_BATTLES_ENTERED, static_cast<int>(battles.activeEntries.size()) + completed},
                        {UserValue::TOTAL_BATTLES_COMPLETE, completed}});
    addTourFields(event, *user.h2hUserData);
    // Without a current league both division fields are left out, even the highest division
    // reached.
    if (const LeagueUserData& league = *user.leagueUserData; league.currentLeague)
        event.addIfMissing({{UserValue::DIVISION_CURRENT, league.currentLeague->divisionId},
                            {UserValue::DIVISION_MAX, league.maxDivisionIdReached}});
    if (!user.referralUserData->code.empty()) event.addIfMissing(UserValue::FRIEND_CODE, user.referralUserData->code);
    if (const LocManager* const texts = LocManager::instance())
        event.addIfMissing(Key::LANGUAGE_SELECTED, texts->currentLanguage());
    GameAnalyticsUtils::fillGameSpecificUserFields(event, user);
}

}  // namespace

// The dynamic type of the event decides how much it gets, so callers use this one function for
// ordinary events and profiles alike. The shared pointer keeps the user alive while the fields are
// read.
void updateEventFromUserInfo(AnalyticsEvent& event) {
    const std::shared_ptr<User> user = currentUser();
    if (!user) return;
    const bool isProfile = dynamic_cast<UserUpdateEvent*>(&event);
    addCommonFields(event, *user, isProfile ? "LAST_SESSION_ID" : Key::SESSION_ID);
    if (isProfile) addProfileFields(event, *user);
}

// Adds only the summary totals; the common and profile fields come from updateEventFromUserInfo().
// TOTAL_TROPHIES is set by both from the same source, so their order doesn't matter for it.
void updateEventFromUserSummaryInfo(UserUpdateEvent& update) {
    const std::shared_ptr<User> user = currentUser();
    if (!user) return;
    // Counts challenges and not plays: unlocked ones played 0, 1 and 4 times give 2.
    const auto wasPlayed = [](const CampaignUserChallenge& challenge) { return challenge.timesPlayed > 0; };
    const auto& tournaments = user->tournamentUserData->historyStats;
    update.addIfMissing(
        {{UserValue::TOTAL_BATTLES_WON, user->battleUserData->getTotalWins()},
         {UserValue::TOTAL_BATTLES_STAGE_3, user->battleUserData->getFinalRoundsReached()},
         {UserValue::TOTAL_TROPHIES, user->h2hUserData->getAllTourTrophies()},
         {UserValue::TOTAL_CHALLENGES_PLAYED, countValues(user->campaignUserData->unlockedChallenges, wasPlayed)},
         {UserValue::TOURNAMENT_TOP10, tournaments.top10finishes},
         {UserValue::TOURNAMENT_WINS, tournaments.tournamentsWon}});
    GameAnalyticsUtils::fillGameSpecificUserUpdateEvent(update);
}
