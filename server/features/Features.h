// The features of the server. They don't call each other: each adds its routes, and hears events.
#pragma once
#include <string>

namespace server {

// Declared, not included: the functions below take these by reference only, so whoever includes
// this header doesn't depend on what they contain.
class Catalogue;
class Routes;
struct ServerSettings;

// Calls the functions below. A new feature needs both a declaration here and a call there; with
// the declaration alone its routes are never added.
void addAllFeatures(Routes& routes, const Catalogue& catalogue, const ServerSettings& settings);

void addAccounts(Routes& routes, const Catalogue& catalogue);
void addCases(Routes& routes);
void addCampaign(Routes& routes, const Catalogue& catalogue);
void addChat(Routes& routes);
void addCheckpoints(Routes& routes, const Catalogue& catalogue);
void addConfiguration(Routes& routes, const Catalogue& catalogue, const ServerSettings& settings);
void addConsent(Routes& routes, const Catalogue& catalogue);
void addCueSchool(Routes& routes);
void addCup(Routes& routes, const Catalogue& catalogue);
// Added on every server, whatever its settings: the commands themselves are marked as being for
// developers.
void addDevelopers(Routes& routes);
// With an empty folder the pages exist, but the release lists no bundles.
void addDownloads(Routes& routes, const std::string& bundleFolder);
// Hands a promo code that it doesn't know on as an event, ReferralCodeEntered, without naming who
// may answer it.
void addFreeRewards(Routes& routes, const Catalogue& catalogue);
// Hears that event and fills in the answer if the code belongs to a player. This is how two
// features work together without a call between them.
void addFriends(Routes& routes, const Catalogue& catalogue);
void addGifts(Routes& routes);
void addGuilds(Routes& routes, const Catalogue& catalogue);
void addGuildErrands(Routes& routes);
void addGuildSeasons(Routes& routes);
void addH2HChallenges(Routes& routes, const Catalogue& catalogue);
void addInventory(Routes& routes);
void addLadderTokens(Routes& routes);
void addLeagues(Routes& routes);
void addMissions(Routes& routes, const Catalogue& catalogue);
void addNews(Routes& routes, const Catalogue& catalogue);
void addLuckyShot(Routes& routes);
void addNotifications(Routes& routes);
void addProfiles(Routes& routes);
void addRadio(Routes& routes, const std::string& contentFolder);
void addRewards(Routes& routes);
void addSeason(Routes& routes, const Catalogue& catalogue);
void addSignIn(Routes& routes);
void addStore(Routes& routes);
void addStoreShelf(Routes& routes, const Catalogue& catalogue);
void addTrophyBoard(Routes& routes);
void addWebStore(Routes& routes);

// In server/battles/.
void addBattleSchedule(Routes& routes, const Catalogue& catalogue);
void addBattleEntries(Routes& routes);
void addBattleFields(Routes& routes);
void addBattleCareers(Routes& routes);

// In server/matches/.
void addMatches(Routes& routes);
void addDuels(Routes& routes);
void addMatchmaking(Routes& routes);
void addTurnMatches(Routes& routes);
void addFastBreak(Routes& routes);
void addSettlement(Routes& routes);

// In server/tournaments/.
void addTournamentSchedule(Routes& routes, const Catalogue& catalogue);
void addTournamentEntries(Routes& routes);
void addTournamentRounds(Routes& routes);
void addTournamentFields(Routes& routes);
void addTournamentCareers(Routes& routes);

}  // namespace server
