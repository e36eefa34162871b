// The enumerations that the records of many features share. JSON has them by name.
#pragma once
#include "engine/types/Described.h"

enum class CurrencyType {
    RealMoney,
    Premium,
    Virtual,
    Tickets,
    TicketMax,
    TicketsH2H,
    TicketsBattle,
    TicketsTournament,
    RewardSeasonPoints,
    CheckpointChallengeToken,
    LuckyShots,
    GuildPoints
};
void describe(EnumDescription<CurrencyType>& type);

enum class BagType { bronze, silver, gold, platinum, diamond, free, pin };
void describe(EnumDescription<BagType>& type);

enum class CardType { beginner, common, rare, epic };
void describe(EnumDescription<CardType>& type);

enum class DivisionType { Amateur, Rookie, Veteran, Pro, TourPro };
void describe(EnumDescription<DivisionType>& type);

enum class GameType { H2H, BATTLE, TOURNAMENT, LUCKYSHOT };
void describe(EnumDescription<GameType>& type);

enum class TourType { eightball, nineball, fastbreak };
void describe(EnumDescription<TourType>& type);

enum class RefillType { unlimited, refillable, temporary };
void describe(EnumDescription<RefillType>& type);

enum class TableBonusType { pocket, felt, bumper };
void describe(EnumDescription<TableBonusType>& type);

enum class TablePartType { cornerPocket, sidePocket, felt, bumper, frame };
void describe(EnumDescription<TablePartType>& type);

enum class TableSize { Table7ft = 7, Table8ft, Table9ft };
void describe(EnumDescription<TableSize>& type);

enum class CorvaneCupBracket { TIN, BRONZE, SILVER, GOLD };
void describe(EnumDescription<CorvaneCupBracket>& type);

enum class CorvaneCupType { OVERALL = 1, BATTLE, TOURNAMENT, NONE };
void describe(EnumDescription<CorvaneCupType>& type);

enum class GuildRole { MEMBER, VICE_CAPTAIN, CAPTAIN, PRESIDENT };
void describe(EnumDescription<GuildRole>& type);

enum class LeagueProgression { PROMOTE, NO_CHANGE, RELEGATE };
void describe(EnumDescription<LeagueProgression>& type);

enum class TournamentQualification { QUALIFIED, UNQUALIFIED_RANK, DID_NOT_PARTICIPATE };
void describe(EnumDescription<TournamentQualification>& type);

enum class BattleState { PENDING, FILLING, CREATING_GROUPS, ACTIVE, PROCESSING_RESULTS, COMPLETED, CANCELLED };
void describe(EnumDescription<BattleState>& type);

enum class TimedRewardType { FREE_TICKET };
void describe(EnumDescription<TimedRewardType>& type);

enum class MysteryBoxType { PINS_EARNED, SLOT, BRONZE_BAG, LEAGUE_COMPLETE, ACHIEVEMENT_COMPLETE };
void describe(EnumDescription<MysteryBoxType>& type);

enum class NotificationType {
    LEAGUE_ENDING_SOON,
    PRE_GAME_NOTIFICATION,
    REWARDS_AVAILABLE,
    PREGAME_LINEUP_NOTIFICATION,
    TRAINING_AVAILABLE,
    FREE_PACK_AVAILABLE,
    LEAGUE_FILLED,
    SEASON_ENDS_IN_X,
    FULL_TICKET_COUNT,
    COME_BACK,
    DEFAULT,
    MAX_TYPES,
    MB_AVAILABLE,
    PIN_CHEST_AVAILABLE,
    BATTLE_STARTING_SOON,
    CONTEXTUAL_OFFER,
    TOURNAMENT_COMPLETE,
    TOURNAMENT_STAGE_COMPLETE,
    TOURNAMENT_STAGE_NO_SUBMIT,
    CHECKPOINT_CHALLENGE,
    LUCKY_SHOT_AVAILABLE,
    UNKNOWN
};
void describe(EnumDescription<NotificationType>& type);
