#include "game/online/models/ModelEnums.h"

#include "engine/types/TypeDescription.h"

void describe(EnumDescription<CurrencyType>& type) {
    using enum CurrencyType;
    type.value("RealMoney", RealMoney)
        .value("Premium", Premium)
        .value("Virtual", Virtual)
        .value("Tickets", Tickets)
        .value("TicketMax", TicketMax)
        .value("TicketsH2H", TicketsH2H)
        .value("TicketsBattle", TicketsBattle)
        .value("TicketsTournament", TicketsTournament)
        .value("RewardSeasonPoints", RewardSeasonPoints)
        .value("CheckpointChallengeToken", CheckpointChallengeToken)
        .value("LuckyShots", LuckyShots)
        .value("GuildPoints", GuildPoints);
}

void describe(EnumDescription<BagType>& type) {
    using enum BagType;
    type.value("bronze", bronze)
        .value("silver", silver)
        .value("gold", gold)
        .value("platinum", platinum)
        .value("diamond", diamond)
        .value("free", free)
        .value("pin", pin);
}

void describe(EnumDescription<CardType>& type) {
    using enum CardType;
    type.value("beginner", beginner).value("common", common).value("rare", rare).value("epic", epic);
}

void describe(EnumDescription<DivisionType>& type) {
    using enum DivisionType;
    type.value("Amateur", Amateur)
        .value("Rookie", Rookie)
        .value("Veteran", Veteran)
        .value("Pro", Pro)
        .value("TourPro", TourPro);
}

void describe(EnumDescription<GameType>& type) {
    using enum GameType;
    type.value("H2H", H2H).value("BATTLE", BATTLE).value("TOURNAMENT", TOURNAMENT).value("LUCKYSHOT", LUCKYSHOT);
}

void describe(EnumDescription<TourType>& type) {
    using enum TourType;
    type.value("eightball", eightball).value("nineball", nineball).value("fastbreak", fastbreak);
}

void describe(EnumDescription<RefillType>& type) {
    using enum RefillType;
    type.value("unlimited", unlimited).value("refillable", refillable).value("temporary", temporary);
}

void describe(EnumDescription<TableBonusType>& type) {
    using enum TableBonusType;
    type.value("pocket", pocket).value("felt", felt).value("bumper", bumper);
}

void describe(EnumDescription<TablePartType>& type) {
    using enum TablePartType;
    type.value("cornerPocket", cornerPocket)
        .value("sidePocket", sidePocket)
        .value("felt", felt)
        .value("bumper", bumper)
        .value("frame", frame);
}

void describe(EnumDescription<TableSize>& type) {
    using enum TableSize;
    type.value("Table7ft", Table7ft).value("Table8ft", Table8ft).value("Table9ft", Table9ft);
}

void describe(EnumDescription<CorvaneCupBracket>& type) {
    using enum CorvaneCupBracket;
    type.value("TIN", TIN).value("BRONZE", BRONZE).value("SILVER", SILVER).value("GOLD", GOLD);
}

void describe(EnumDescription<CorvaneCupType>& type) {
    using enum CorvaneCupType;
    type.value("OVERALL", OVERALL).value("BATTLE", BATTLE).value("TOURNAMENT", TOURNAMENT).value("NONE", NONE);
}

void describe(EnumDescription<GuildRole>& type) {
    using enum GuildRole;
    type.value("MEMBER", MEMBER)
        .value("VICE_CAPTAIN", VICE_CAPTAIN)
        .value("CAPTAIN", CAPTAIN)
        .value("PRESIDENT", PRESIDENT);
}

void describe(EnumDescription<LeagueProgression>& type) {
    using enum LeagueProgression;
    type.value("PROMOTE", PROMOTE).value("NO_CHANGE", NO_CHANGE).value("RELEGATE", RELEGATE);
}

void describe(EnumDescription<TournamentQualification>& type) {
    using enum TournamentQualification;
    type.value("QUALIFIED", QUALIFIED)
        .value("UNQUALIFIED_RANK", UNQUALIFIED_RANK)
        .value("DID_NOT_PARTICIPATE", DID_NOT_PARTICIPATE);
}

void describe(EnumDescription<BattleState>& type) {
    using enum BattleState;
    type.value("PENDING", PENDING)
        .value("FILLING", FILLING)
        .value("CREATING_GROUPS", CREATING_GROUPS)
        .value("ACTIVE", ACTIVE)
        .value("PROCESSING_RESULTS", PROCESSING_RESULTS)
        .value("COMPLETED", COMPLETED)
        .value("CANCELLED", CANCELLED);
}

void describe(EnumDescription<TimedRewardType>& type) {
    using enum TimedRewardType;
    type.value("FREE_TICKET", FREE_TICKET);
}

void describe(EnumDescription<MysteryBoxType>& type) {
    using enum MysteryBoxType;
    type.value("PINS_EARNED", PINS_EARNED)
        .value("SLOT", SLOT)
        .value("BRONZE_BAG", BRONZE_BAG)
        .value("LEAGUE_COMPLETE", LEAGUE_COMPLETE)
        .value("ACHIEVEMENT_COMPLETE", ACHIEVEMENT_COMPLETE);
}

void describe(EnumDescription<NotificationType>& type) {
    using enum NotificationType;
    type.value("LEAGUE_ENDING_SOON", LEAGUE_ENDING_SOON)
        .value("PRE_GAME_NOTIFICATION", PRE_GAME_NOTIFICATION)
        .value("REWARDS_AVAILABLE", REWARDS_AVAILABLE)
        .value("PREGAME_LINEUP_NOTIFICATION", PREGAME_LINEUP_NOTIFICATION)
        .value("TRAINING_AVAILABLE", TRAINING_AVAILABLE)
        .value("FREE_PACK_AVAILABLE", FREE_PACK_AVAILABLE)
        .value("LEAGUE_FILLED", LEAGUE_FILLED)
        .value("SEASON_ENDS_IN_X", SEASON_ENDS_IN_X)
        .value("FULL_TICKET_COUNT", FULL_TICKET_COUNT)
        .value("COME_BACK", COME_BACK)
        .value("DEFAULT", DEFAULT)
        .value("MAX_TYPES", MAX_TYPES)
        .value("MB_AVAILABLE", MB_AVAILABLE)
        .value("PIN_CHEST_AVAILABLE", PIN_CHEST_AVAILABLE)
        .value("BATTLE_STARTING_SOON", BATTLE_STARTING_SOON)
        .value("CONTEXTUAL_OFFER", CONTEXTUAL_OFFER)
        .value("TOURNAMENT_COMPLETE", TOURNAMENT_COMPLETE)
        .value("TOURNAMENT_STAGE_COMPLETE", TOURNAMENT_STAGE_COMPLETE)
        .value("TOURNAMENT_STAGE_NO_SUBMIT", TOURNAMENT_STAGE_NO_SUBMIT)
        .value("CHECKPOINT_CHALLENGE", CHECKPOINT_CHALLENGE)
        .value("LUCKY_SHOT_AVAILABLE", LUCKY_SHOT_AVAILABLE)
        .value("UNKNOWN", UNKNOWN);
}
