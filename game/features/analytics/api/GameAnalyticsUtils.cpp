/*
 * Gathers what the analytics builders need from the user, his inventory, the leagues, the running
 * game mode and the stored preferences. The fill functions write into the caller's parameters or
 * event, while the getters give a fallback such as -1 or an unknown word when a source is missing.
 * Events that are sent once are tracked in the preferences under the event's own name, so all
 * calls for one name share a counter.
 */
#include "game/features/analytics/api/GameAnalyticsUtils.h"

#include "engine/preferences/Preferences.h"
#include "engine/types/EnumName.h"
#include "game/core/errors/NonFatalException.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/campaign/api/CampaignUserData.h"
#include "game/features/h2h/api/H2HMatchSession.h"
#include "game/features/h2h/api/H2HServiceApi.h"
#include "game/features/inventory/api/InventoryServiceApi.h"
#include "game/features/leagues/api/LeagueDivisionDefn.h"
#include "game/features/leagues/api/LeagueServiceApi.h"
#include "game/features/leagues/api/LeagueUserData.h"
#include "game/online/Current.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/H2HConfigItem.h"
#include "game/online/models/Inventory.h"
#include "game/online/models/User.h"
#include "game/table/modes/GameModeBaseDriver.h"
#include "game/table/modes/GameModeManager.h"

namespace GameAnalyticsUtils {

// Returned by reference, so what one builder writes, as addMatchId does with the match id, a later
// one can read.
Context& context() {
    static PerRun<Context> kept;
    return *kept;
}

// ---- parameters ----

static const InventoryBag* selectedBagOf(const User& user) {
    const Inventory& inventory = *user.inventory;
    // The index can lie outside the list: with 3 bags, -1 and 3 give null and 2 gives the last
    // bag. std::ssize is signed, so a negative index is compared as such. The pointer leads into
    // the user's inventory, so callers must keep the user alive while they use it.
    const bool hasOne = inventory.selectedBagIndex >= 0 && inventory.selectedBagIndex < std::ssize(inventory.bags);
    return hasOne ? &inventory.selectedBag() : nullptr;
}

static void addEquipment(AnalyticsEvent::Parameters& data, const User& user, const InventoryBag& bag) {
    data.addDictionary(
        {{Key::CUE_BALL, bag.selectedCueBallId}, {Key::CUE, bag.selectedCueId}, {Key::TABLE, bag.selectedTableId}});
    const auto* const inventory = ServiceLocator::safeGetService<InventoryServiceApi>();
    // Without the service the ids above still stand, but the level and the category, which need a
    // lookup, are missing.
    if (!inventory) return;
    if (const auto cue = inventory->getUserInventoryCue(user, bag.selectedCueId))
        data.addIfMissing(Key::CUE_LEVEL, cue->level);
    const auto ball = inventory->getCueBallProgressionItem(bag.selectedCueBallId);
    if (ball && !ball->acquiredByCategory.empty()) data.addIfMissing(Key::CUE_BALL_CATEGORY, ball->acquiredByCategory);
}

void fillAnalyticsCommonData(AnalyticsEvent::Parameters& data, const std::optional<std::string>& resultString) {
    const std::shared_ptr<User> user = currentUser();
    // Without a user nothing is added, not even `resultString`. The local shared pointer keeps the
    // user alive while the bag is read.
    if (!user) return;
    if (const InventoryBag* const bag = selectedBagOf(*user)) addEquipment(data, *user, *bag);
    if (const auto& league = user->leagueUserData->currentLeague)
        data.addIfMissing(Key::PLAYER_DIVISION, league->divisionId);
    data.addIfMissing(Key::RESULT, resultString);
}

// Adds up quantities, so 3 of one ball and 2 of another count as 5, not 2. Without a category
// everything counts; with one, a ball without a config is passed over, so the categories can add
// up to less than the total.
static int countCueBalls(const Inventory& inventory, const char* category = nullptr) {
    int count = 0;
    for (const auto& [id, ball] : inventory.cueBalls)
        if (!category || (ball->config && ball->config->acquiredByCategory == category)) count += ball->quantity;
    return count;
}

void fillGameSpecificUserFields(AnalyticsEvent& event, const User& user) {
    const Inventory& inventory = *user.inventory;
    if (const InventoryBag* const bag = selectedBagOf(user)) {
        event.addIfMissing({{UserValue::USER_SELECTED_CUE_BALL, bag->selectedCueBallId},
                            {UserValue::USER_SELECTED_CUE, bag->selectedCueId},
                            {UserValue::USER_SELECTED_TABLE, bag->selectedTableId}});
        if (const auto* const cue = inventory.cues.find(bag->selectedCueId))
            event.addIfMissing(UserValue::USER_SELECTED_CUE_SHARDS, (*cue)->upgradePoints);
    }
    event.addIfMissing({{UserValue::TOTAL_CUE_BALLS, countCueBalls(inventory)},
                        {UserValue::TOTAL_CUE_BALLS_PC, countCueBalls(inventory, AcquiredByCategory::PC)},
                        {UserValue::TOTAL_CUE_BALLS_PAID, countCueBalls(inventory, AcquiredByCategory::PAID)},
                        {UserValue::TOTAL_CUE_BALLS_SEASON, countCueBalls(inventory, AcquiredByCategory::SEASON)},
                        {UserValue::TOTAL_CUE_BALLS_TROPHY, countCueBalls(inventory, AcquiredByCategory::TROPHY)}});
}

void fillGameSpecificUserUpdateEvent(UserUpdateEvent& update) {
    const std::shared_ptr<User> user = currentUser();
    if (!user) return;
    update.addIfMissing({{Key::SOLO_TOTAL_STARS_EARNED, user->campaignUserData->getTotalStarsEarned()},
                         {Key::SOLO_3STAR_WINS_FIRST_TRY, user->campaignUserData->getTotal3StarsOnFirstTry()}});
}

// ---- names ----

// By the names of the classes: the drivers lie in their features, out of sight from here.
static std::optional<std::string> modeOf(const GameModeBaseDriver& driver) {
    // The compiler doesn't check these strings, so a driver class that is renamed has to be
    // renamed here too. Rows are tried in order and the first that fits gives the mode.
    constexpr std::pair<const char*, const char*> modes[] = {
        {"H2HPoolGameModeController", Mode::H2H_EIGHTBALL},
        {"SimultaneousH2HGameModeController", Mode::H2H_FASTBREAK},
        {"CampaignChallengeGameModeController", Mode::CAMPAIGN_CHALLENGE},
        {"TournamentGameModeController", Mode::TOURNAMENT},
        {"PoolBattleGameModeController", Mode::BATTLE},
        {"BattleGameModeController", Mode::BATTLE},
        {"TutorialGameModeController", Mode::TUTORIAL},
        {"TestSimultaneousH2HGameModeController", Mode::TEST_SIMULTANEOUSH_H2H},
        {"TestPoolGameModeController", Mode::TEST_POOL},
        {"LuckyShotGameModeController", Mode::LUCKY_SHOT}};
    const TypeInfo& own = typeOf(driver);
    for (const auto& [className, mode] : modes)
        if (const TypeInfo* const type = findType(className); type && own.isA(*type)) return mode;
    return std::nullopt;
}

std::string getGameModeNameString(const GameModeBaseDriver* driver) {
    // "NULL" means there is no driver, "UNKNOWN" a driver that no row of modeOf fits.
    return driver ? modeOf(*driver).value_or("UNKNOWN") : "NULL";
}

static bool isEightBallTour() {
    auto* const matches = ServiceLocator::safeGetService<H2HServiceApi>();
    const auto session = matches ? matches->getCurrentMatchSession() : nullptr;
    // Eightball is the answer whenever the tour can't be told, so getLocationName switches to
    // nineball only on a session that says otherwise.
    return !session || !session->h2hConfig || session->h2hConfig->tourType == TourType::eightball;
}

std::string getLocationName(const std::string& defaultLocation) {
    const GameModeBaseDriver* const driver = GameModeManager::getCurrentGameMode();
    const std::optional<std::string> mode = driver ? modeOf(*driver) : std::nullopt;
    if (!mode) return defaultLocation.empty() ? Word::UNKNOWN : defaultLocation;
    // The driver's class alone doesn't tell an eightball tour from a nineball one; the session's
    // config does.
    return *mode == Mode::H2H_EIGHTBALL && !isEightBallTour() ? Mode::H2H_NINEBALL : *mode;
}

std::string getH2HGameMode(TourType tourType) {
    switch (tourType) {
        case TourType::eightball:
            return Mode::H2H_EIGHTBALL;
        case TourType::nineball:
            return Mode::H2H_NINEBALL;
        case TourType::fastbreak:
            return Mode::H2H_FASTBREAK;
    }
    // Thrown inside a `report` builder, as in sendAnalyticsH2HMatchResultEvent, this drops the
    // event.
    throw NonFatalException("Non supported TourType " + enumName(tourType));
}

// ---- events that are sent once ----

int getEventThreshold(const std::string& eventName, int defaultValue) {
    const auto data = currentGameData();
    if (!data || !data->analyticsClientConfig) return defaultValue;
    // A configured 0 is passed on like any other number; the default stands in only when there is
    // no entry.
    const int* const threshold = data->analyticsClientConfig->eventThresholds.find(eventName);
    return threshold ? *threshold : defaultValue;
}

// Gives whether this call is the one.
static bool countCall(const std::string& eventName, int countToTrigger) {
    Preferences& stored = preferences();
    // Below 1 nothing is counted: the mere presence of the key marks the event as sent.
    if (countToTrigger < 1) {
        if (stored.has(eventName)) return false;
        stored.setString(eventName, "Sent");
        return true;
    }
    // With 3 to trigger, the calls store 1, 2 and 3, and the third is the one. The stored count
    // then stays at 3, so a later call works out 4 and gives false.
    const int count = stored.getInt(eventName) + 1;
    if (count <= countToTrigger) stored.setInt(eventName, count);
    return count == countToTrigger;
}

bool sendUniqueAnalyticsEventIfNecessary(const std::string& eventName, int countToTrigger) {
    // Left before counting, so a call made without the service doesn't use up the one time.
    if (!ServiceLocator::safeGetService<AnalyticsServiceApi>()) return false;
    const bool isDue = countCall(eventName, countToTrigger);
    if (isDue) postAnalytics(eventName);
    try {
        // Saved whether or not the event was due, because the counter may have moved. A failed
        // save doesn't change the result.
        preferences().save();
    } catch (const Exception&) {  // saved with the next change
    }
    return isDue;
}

bool sendUniqueTimeBasedAnalyticsEventIfNecessary(const std::string& eventName, int hoursLimit, int countToTrigger) {
    // The window is checked first, so calls outside it aren't counted: with 24 hours and a count
    // of 3, two calls on the first day and one on the third post nothing.
    return isNewUserWithinFirstDuration(hoursLimit) && sendUniqueAnalyticsEventIfNecessary(eventName, countToTrigger);
}

bool isNewUserWithinFirstDuration(int hoursLimit) {
    const std::shared_ptr<User> user = currentUser();
    // A user without a join date is not new. The limit itself still counts as inside.
    return user && user->dateJoined && (TimeUtil::now() - *user->dateJoined).totalHours() <= hoursLimit;
}

// ---- the player ----

int getPlayerCurrentDivision() {
    const std::shared_ptr<User> user = currentUser();
    return user && user->leagueUserData->currentLeague ? user->leagueUserData->currentLeague->divisionId : -1;
}

int getPlayerMaxDivision() {
    const std::shared_ptr<User> user = currentUser();
    return user ? user->leagueUserData->maxDivisionIdReached : -1;
}

std::string getDivisionName(int divisionId) {
    const auto* const leagues = ServiceLocator::safeGetService<LeagueServiceApi>();
    // UNKNOWN covers both a missing service and an id for which it finds no division.
    const auto division = leagues ? leagues->getDivisionById(divisionId) : nullptr;
    return division ? division->getDivisionName() : Word::UNKNOWN;
}

// Returned by value, so that a default GlobalProgress can stand in when there is no user.
static GlobalProgress balances() { return currentUser() ? *currentUser()->globalProgress : GlobalProgress(); }
std::int64_t getPlayerVirtual() { return balances().virtualCoins; }
std::int64_t getPlayerPremium() { return balances().premium; }
std::int64_t getPlayerH2HTickets() { return balances().ticketsH2H; }

}  // namespace GameAnalyticsUtils
