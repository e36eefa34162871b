// How far the account behind an identity has come, so that a player can choose between two of them.
#pragma once
#include <map>

#include "engine/data/Instant.h"
#include "game/features/friends/api/SocialUserInfo.h"
#include "game/online/accounts/AuthCredentials.h"
#include "game/online/models/ModelEnums.h"

struct UserGameState {
    struct TourState {
        static void describe(TypeDescription<TourState>& type);
        int maxTour = 0;
        std::int64_t trophies = 0;
    };
    static void describe(TypeDescription<UserGameState>& type);

    // Over all kinds of tour.
    std::int64_t trophies() const;
    int maxTour() const;

    std::string userId;
    std::optional<SocialUserInfo> socialInfo;
    NetworkIdentity networkIdentity;
    std::int64_t coins = 0, premium = 0;
    int maxSolo = 0;
    Instant createTime, lastLoginTime;
    std::optional<Instant> dateJoined;
    std::map<TourType, TourState> tourState;
};
