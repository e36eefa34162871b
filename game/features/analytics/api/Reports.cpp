/*
 * Runs the builders of events behind one guard, so that a failure ends in a log warning instead of
 * reaching the game.
 */
#include "game/features/analytics/api/Reports.h"

#include "engine/base/Log.h"
#include "game/online/Current.h"
#include "game/online/models/H2HUserData.h"
#include "game/online/models/User.h"

namespace GameAnalyticsUtils {

void guarded(const std::function<void()>& builder) {
    try {
        // Builders may count on a user; addUserTrophies does so without a check.
        if (currentUser()) builder();
    } catch (const std::exception& failure) {
        logWarning(std::string("An analytics event was dropped: ") + failure.what());
    }
}

void report(const std::string& eventName, const std::function<void(Parameters&)>& fill) {
    guarded([&] {
        Parameters data;
        fill(data);
        postAnalytics(eventName, data.getDictionary());
    });
}

void addUserTrophies(Parameters& data) {
    data.addIfMissing(Key::USER_TROPHIES, currentUser()->h2hUserData->getAllTourTrophies());
}

void addMatchId(Parameters& data, const std::string& matchId) {
    std::string& last = context().lastMatchId;
    // An event without an id gets the one seen last; before the first id, the key is left out.
    if (!matchId.empty()) last = matchId;
    if (!last.empty()) data.addIfMissing(Key::MATCH_ID, last);
}

}  // namespace GameAnalyticsUtils
