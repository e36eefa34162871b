// A tournament of the schedule as it stands for one player.
#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/features/tournaments/api/TournamentUserData.h"
#include "game/online/models/CurrencyPrice.h"
#include "game/online/models/ModelEnums.h"
#include "game/online/models/TournamentConfigItem.h"

struct TournamentInfo {
    static void describe(TypeDescription<TournamentInfo>& type);
    static constexpr int ACTIVE_STAGE = TournamentConfigItem::ACTIVE_STAGE;

    std::string id;
    std::shared_ptr<TournamentConfigItem> config;  // `TournamentService` drops an answer without one
    bool userEligible = false;
    TournamentQualification qualificationStatus{};
    OrderedMap<DivisionType, CohortInfo> divisionCohorts;

    const std::optional<CurrencyPrice>& getEntryCost(const TournamentConfigItem::DivisionConfig& division) const {
        return division.getEntryCost(qualificationStatus);
    }
    // He hasn't qualified, and can buy his way in.
    bool displayEvenThoughNotEligible() const;
    // He has a play open.
    bool isActive(const TournamentUserData& user, Instant now, int stageIndex = ACTIVE_STAGE) const;
    // He has finished a round.
    bool isCompleted(const TournamentUserData& user, Instant now, int stageIndex = ACTIVE_STAGE) const;
    bool hasEntered(const TournamentUserData& user, Instant now, int stageIndex = ACTIVE_STAGE) const;
    bool canUserViewTournament(const TournamentUserData& user, Instant now) const;

private:
    void afterRead();
    int stageOf(int stageIndex, Instant now) const {
        return stageIndex == ACTIVE_STAGE ? config->getActiveStageIndex(now) : stageIndex;
    }
    bool isPlaying(const TournamentUserData::TournamentEntry& entry, int stage) const;
};
