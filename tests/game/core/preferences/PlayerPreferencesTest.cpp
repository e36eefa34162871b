/*
 * Follows the list of viewed offers from damaged text in the store, through additions and a purge,
 * to a second object that reads it afresh.
 */
#include "engine/preferences/Preferences.h"
#include "game/core/preferences/PlayerPreferences.h"
#include "tests/game/core/CoreTest.h"

namespace {

TEST_F(CoreTest, SeenOffersAreKeptUntilTheyExpire) {
    const auto stored = [] { return preferences().getString("ENDLESS_OFFERS"); };
    preferences().setString("ENDLESS_OFFERS", "{ damaged");
    PlayerPreferences& player = PlayerPreferences::get();
    EXPECT_TRUE(player.getViewedEndlessOffers().empty());
    player.purgeExpiredEndlessOffers({});
    EXPECT_EQ(stored(), "{ damaged") << "nothing has changed";
    player.updateViewedEndlessOffer("o2");
    player.updateViewedEndlessOffer("o1");
    // Seen again, o2 keeps its place and is not doubled.
    player.updateViewedEndlessOffer("o2");
    EXPECT_EQ(stored(), R"(["o2","o1"])");
    // The set names offers to keep: o2 goes, and o3, not viewed, is not added.
    player.purgeExpiredEndlessOffers({"o1", "o3"});
    EXPECT_EQ(stored(), R"(["o1"])");
    EXPECT_EQ(PlayerPreferences().getViewedEndlessOffers(), OrderedSet<std::string>{"o1"}) << "after a restart";
}

}  // namespace
