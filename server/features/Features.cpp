/*
 * Puts the server together by handing one Routes object to each feature in turn, which adds its
 * commands, pages, topics and listeners to it. The features get nothing of each other here; what
 * they share is the routes, the catalogue and a few settings.
 */
#include "server/features/Features.h"

#include "server/catalogue/Catalogue.h"
#include "server/core/Routes.h"
#include "server/core/ServerSettings.h"
#include "server/features/Accounts.h"

namespace server {

// Topics are pushed in this order: configurations first.
void addAllFeatures(Routes& routes, const Catalogue& catalogue, const ServerSettings& settings) {
    addConfiguration(routes, catalogue, settings);
    // The folder may be empty: then there is a release without bundles, and the pages are added
    // all the same.
    addDownloads(routes, settings.bundleFolder);
    addAccounts(routes, catalogue);
    // The one call here that adds no routes: it sees only the catalogue and the preset named in
    // the settings.
    checkPreset(catalogue, settings.preset);
    addSignIn(routes);
    addConsent(routes, catalogue);
    addProfiles(routes);
    addRewards(routes);
    addDevelopers(routes);
    addCases(routes);
    // Some features use the catalogue at once to ask for their own table, as this one does, before
    // a command can need it.
    addFreeRewards(routes, catalogue);
    addMissions(routes, catalogue);
    addSeason(routes, catalogue);
    addLuckyShot(routes);
    addCheckpoints(routes, catalogue);
    addH2HChallenges(routes, catalogue);
    addLadderTokens(routes);
    addInventory(routes);
    addStoreShelf(routes, catalogue);
    addStore(routes);
    addWebStore(routes);
    addNews(routes, catalogue);
    addFriends(routes, catalogue);
    addGifts(routes);
    addChat(routes);
    addGuilds(routes, catalogue);
    addGuildErrands(routes);
    addGuildSeasons(routes);
    addNotifications(routes);
    addMatches(routes);
    addDuels(routes);
    addMatchmaking(routes);
    addTurnMatches(routes);
    addFastBreak(routes);
    addSettlement(routes);
    addCueSchool(routes);
    addCampaign(routes, catalogue);
    addLeagues(routes);
    addTrophyBoard(routes);
    addTournamentSchedule(routes, catalogue);
    addTournamentEntries(routes);
    addTournamentRounds(routes);
    addTournamentFields(routes);
    addTournamentCareers(routes);
    addBattleSchedule(routes, catalogue);
    addBattleEntries(routes);
    addBattleFields(routes);
    addBattleCareers(routes);
    addRadio(routes, settings.contentFolder);
    addCup(routes, catalogue);  // after tournaments and battles: what they catch up on counts before a cup is settled
}

}  // namespace server
