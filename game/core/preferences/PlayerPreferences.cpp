/*
 * Keeps the set of seen endless offers in memory and, as JSON, under one preference key. It is
 * read at the first call of getViewedEndlessOffers; both changing methods go through that before
 * they touch the optional, and store only when the set has really changed.
 */
#include "game/core/preferences/PlayerPreferences.h"

#include <algorithm>

#include "engine/base/PerRun.h"
#include "engine/preferences/Preferences.h"
#include "engine/types/Json.h"
#include "game/core/errors/CrashManager.h"

PlayerPreferences& PlayerPreferences::get() {
    static PerRun<PlayerPreferences> shared;
    return *shared;
}

const OrderedSet<std::string>& PlayerPreferences::getViewedEndlessOffers() {
    if (endlessOffers) return *endlessOffers;
    // The empty set comes first, so that missing or unreadable text still leaves one to return and
    // later calls don't read again.
    endlessOffers.emplace();
    const std::string stored = preferences().getString(ENDLESS_OFFERS_KEY);
    try {
        if (!stored.empty()) endlessOffers = fromJson<OrderedSet<std::string>>(stored);
    } catch (...) {  // replaced by the next offer
        CrashManager::sendHandledCrashReport(std::current_exception());
    }
    return *endlessOffers;
}

void PlayerPreferences::updateViewedEndlessOffer(const std::string& viewedEndlessOfferID) {
    if (getViewedEndlessOffers().contains(viewedEndlessOfferID)) return;
    endlessOffers->insert(viewedEndlessOfferID);
    store();
}

void PlayerPreferences::purgeExpiredEndlessOffers(const std::vector<std::string>& activeOfferIDs) {
    OrderedSet<std::string> active;
    for (const std::string& id : getViewedEndlessOffers())
        if (std::ranges::find(activeOfferIDs, id) != activeOfferIDs.end()) active.insert(id);
    // What is kept is a part of the old set, so equal sizes mean equal sets.
    if (active.size() == endlessOffers->size()) return;
    endlessOffers = std::move(active);
    store();
}

void PlayerPreferences::store() { preferences().setString(ENDLESS_OFFERS_KEY, toJson(*endlessOffers)); }
