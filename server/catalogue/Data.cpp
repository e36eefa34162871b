/*
 * Ties the member names of the catalogue's JSON files to the fields declared in Data.h. Each
 * describe function lists the fields of one struct in a TypeDescription; nested structs have one
 * of their own, reached through the containers that hold them. Catalogue::read parses with
 * failOnUnknownMembers, so a JSON member without a line here fails the start, and a new field
 * needs its line here as well as its declaration. Catalogue::data then hands the same description
 * to checkMembers. Ranges and lengths are not looked at here.
 */
#include "server/catalogue/Data.h"

#include "engine/types/TypeDescription.h"

namespace server {

// In JSON bag is called "case", which C++ reserves and so can't be a field's name. Rewards, lucky
// shot rings and event ranks all hold a Prize, so a member renamed here has to change in each of
// those files.
void Prize::describe(TypeDescription<Prize>& type) {
    type.field("coins", &Prize::coins)
        .field("fees", &Prize::fees)
        .field("cash", &Prize::cash)
        .field("tickets", &Prize::tickets)
        .field("h2hTickets", &Prize::h2hTickets)
        .field("tournamentTickets", &Prize::tournamentTickets)
        .field("seasonPoints", &Prize::seasonPoints)
        .field("seasonStages", &Prize::seasonStages)
        .field("lives", &Prize::lives)
        .field("luckyShots", &Prize::luckyShots)
        .field("cueBalls", &Prize::cueBalls)
        .field("bag", &Prize::bag, jsonName("case"))
        .field("timeOff", &Prize::timeOff);
}

// A list of any length passes for botTiers here; Catalogue::addTours later fails unless there are
// exactly two, within the ladder of bots.
void Tour::describe(TypeDescription<Tour>& type) {
    type.field("venue", &Tour::venue)
        .field("color", &Tour::color)
        .field("fee", &Tour::fee)
        .field("tokenCost", &Tour::tokenCost)
        .field("opensAt", &Tour::opensAt)
        .field("maxTrophies", &Tour::maxTrophies)
        .field("trophiesEarned", &Tour::trophiesEarned)
        .field("trophiesLost", &Tour::trophiesLost)
        .field("clockSeconds", &Tour::clockSeconds)
        .field("botTiers", &Tour::botTiers)
        .field("rules", &Tour::rules)
        .field("layoutId", &Tour::layoutId);
}

// Rows carry no number. Tours count from 1 to the length of this list, so one more row also brings
// its match configs, cases, rewards and track.
void ToursData::describe(TypeDescription<ToursData>& type) {
    type.field("friendFeeShare", &ToursData::friendFeeShare)
        .field("pinsForWin", &ToursData::pinsForWin)
        .field("pinsForLoss", &ToursData::pinsForLoss)
        .field("tableBonusesAMatch", &ToursData::tableBonusesAMatch)
        .field("tours", &ToursData::tours);
}

void CasesData::describe(TypeDescription<CasesData>& type) {
    type.field("slots", &CasesData::slots)
        .field("coinSpreadPct", &CasesData::coinSpreadPct)
        .field("newestCuesPct", &CasesData::newestCuesPct)
        .field("firstWin", &CasesData::firstWin)
        .field("brokeBelowCoins", &CasesData::brokeBelowCoins)
        .field("freeCaseWhenBroke", &CasesData::freeCaseWhenBroke)
        .field("cases", &CasesData::cases);
}

// fees is a multiple of a tour's fee and becomes the middle of the coin range; leastCoins is the
// floor under both ends of it, see Catalogue::addCase.
void CasesData::Case::describe(TypeDescription<Case>& type) {
    type.field("winPct", &Case::winPct)
        .field("durationToOpen", &Case::durationToOpen)
        .field("speedupStartingCost", &Case::speedupStartingCost)
        .field("fees", &Case::fees)
        .field("leastCoins", &Case::leastCoins)
        .field("cash", &Case::cash)
        .field("cards", &Case::cards)
        .field("ballPct", &Case::ballPct)
        .field("tablePct", &Case::tablePct)
        .field("bonusPct", &Case::bonusPct)
        .field("pieces", &Case::pieces);
}

void StoreData::describe(TypeDescription<StoreData>& type) {
    type.field("shelf", &StoreData::shelf)
        .field("specialOffers", &StoreData::specialOffers)
        .field("endlessOffer", &StoreData::endlessOffer);
}

void StoreData::Item::describe(TypeDescription<Item>& type) {
    type.field("id", &Item::id)
        .field("type", &Item::type)
        .field("cost", &Item::cost)
        .field("rewardIds", &Item::rewardIds)
        .field("purchaseLimit", &Item::purchaseLimit);
}

// rising and falling are numbers of players. Catalogue::addTheRest divides them by players to get
// percentages, so players must be above 0.
void LeaguesData::describe(TypeDescription<LeaguesData>& type) {
    type.field("schedule", &LeaguesData::schedule)
        .field("players", &LeaguesData::players)
        .field("rising", &LeaguesData::rising)
        .field("falling", &LeaguesData::falling)
        .field("rivalMedianFees", &LeaguesData::rivalMedianFees)
        .field("rivalSigma", &LeaguesData::rivalSigma)
        .field("rewards", &LeaguesData::rewards)
        .field("divisions", &LeaguesData::divisions);
}

void LayoutsData::describe(TypeDescription<LayoutsData>& type) {
    type.field("fastPlayLayoutIds", &LayoutsData::fastPlayLayoutIds)
        .field("sketched", &LayoutsData::sketched)
        .field("measured", &LayoutsData::measured);
}

// The place of a prize in its list becomes its ring, so the order in the file matters.
void LuckyShotRules::describe(TypeDescription<LuckyShotRules>& type) {
    type.field("schedule", &LuckyShotRules::schedule)
        .field("freeShots", &LuckyShotRules::freeShots)
        .field("layoutIds", &LuckyShotRules::layoutIds)
        .field("ringRadiusSizes", &LuckyShotRules::ringRadiusSizes)
        .field("prizes", &LuckyShotRules::prizes);
}

void EventsData::describe(TypeDescription<EventsData>& type) {
    type.field("maxParticipants", &EventsData::maxParticipants)
        .field("divisions", &EventsData::divisions)
        .field("prizes", &EventsData::prizes);
}

void EventsData::Division::describe(TypeDescription<Division>& type) {
    type.field("type", &Division::type).field("fee", &Division::fee).field("botTiers", &Division::botTiers);
}

void EventsData::RankPrize::describe(TypeDescription<RankPrize>& type) {
    type.field("maxRank", &RankPrize::maxRank).field("prize", &RankPrize::prize);
}

}  // namespace server
