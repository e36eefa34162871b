/*
 * Reports on a login: how the app ended before goes to the debug log, and the player's state goes
 * to analytics. The exit report keeps a timestamp in the preferences from one run to the next. The
 * analytics read the current user with his league and wallet, so they need a player who is logged
 * in.
 */
#include "game/flow/login/LoginReports.h"

#include "engine/app/Application.h"
#include "engine/data/DateText.h"
#include "engine/device/Device.h"
#include "engine/preferences/Preferences.h"
#include "game/core/errors/AppExitInfo.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/analytics/api/AnalyticsServiceApi.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/online/Current.h"
#include "game/online/accounts/AuthServiceApi.h"
#include "game/online/debug/DebugServiceApi.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/User.h"

void logLastExitInfoIfAvailable() {
    constexpr const char* key = "LAST_EXIT_TIMESTAMP";
    if (!AppExitInfo::supportsApplicationExitInfoAPI()) return;
    // The timestamp of the last report goes in with the recent exits; without a result nothing is
    // logged and the stored one stays.
    const auto exits = AppExitInfo::getLogString(preferences().getString(key), AppExitInfo::getRecentExitInfos());
    if (!exits) return;
    preferences().setString(key, std::to_string(exits->timestampToStore));
    DebugServiceApi::logInfo(exits->logString);
}

// An empty optional equals none of the networks, so it gives "unknown", as does each network not
// named here.
static const char* loginSource() {
    const std::optional<SNID> network = service<AuthServiceApi>().getActiveNetworkId();
    if (network == SNID::APPLE) return "apple";
    if (network == SNID::FACEBOOK) return "facebook";
    return network == SNID::ANONYMOUS_DEVICE ? "guest" : "unknown";
}

void sendAnalyticsLoginInfo() {
    const User& user = *currentUser();
    const auto timeText = [](const std::optional<Instant>& time) { return time ? toText(*time) : "unknown"; };
    const auto& league = user.leagueUserData->currentLeague;
    // A division id of 1 is sent as 0, and a player without a league gets an empty value; missing
    // dates become "unknown".
    postAnalytics(
        AnalyticsName::LOGIN,
        {{AnalyticsKey::WHAT, AnalyticsWord::BOOT},
         {AnalyticsKey::IS_NEW_USER, AnalyticsEvent::boolToString(user.isNewUser)},
         {AnalyticsKey::DATE_JOINED, timeText(user.dateJoined)},
         {AnalyticsKey::LAST_LOGIN, timeText(user.lastLoggedIn)},
         {AnalyticsKey::TROPHIES, std::as_const(*user.h2hUserData).getTour(TourType::eightball).getTotalTrophies()},
         {AnalyticsKey::BUILD_VERSION, application().facts.version},
         {AnalyticsKey::BUNDLE_NAME, device().settings.applicationId},
         {AnalyticsKey::WALLET_PC, user.globalProgress->premium},
         {AnalyticsKey::WALLET_VC, user.globalProgress->virtualCoins},
         {AnalyticsKey::PLAYER_DIVISION, league ? AnalyticsValue(league->divisionId - 1) : AnalyticsValue()},
         {AnalyticsKey::LOGIN_SOURCE, loginSource()},
         {AnalyticsKey::PLAYER_NAME, user.username.empty() ? AnalyticsWord::NULL_VALUE : user.username},
         {AnalyticsKey::LANGUAGE_SELECTED, LocManager::instance()->currentLanguage()}});
    if (user.isNewUser) postAnalytics(AnalyticsName::NEW_USER);
    // A new player posts both events. One who was last here yesterday posts only this one, and one
    // who already logged in today posts neither, nor does a known player without a last date.
    if (user.isNewUser || (user.lastLoggedIn && !TimeUtil::isToday(*user.lastLoggedIn)))
        postAnalytics(AnalyticsName::FIRST_LOGIN_TODAY);
}
