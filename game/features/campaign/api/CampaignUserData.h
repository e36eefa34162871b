// The levels and challenges that the player has unlocked, and his stars.
#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/types/Described.h"
#include "game/features/campaign/api/CampaignUtils.h"

// A declaration is enough for the shared pointers below. Code that looks into the active challenge
// has to include CampaignActiveChallenge.h itself.
struct CampaignActiveChallenge;

struct CampaignUserProgression {
    static void describe(TypeDescription<CampaignUserProgression>& type);
    std::string id;
    bool defeated = false, completed = false;
};

struct CampaignUserChallenge {
    static void describe(TypeDescription<CampaignUserChallenge>& type);
    std::string challengeId;
    // The best of all plays, not the latest. doesUserHaveMaxStars compares with exactly 3, so the
    // range must hold.
    int maxStarsReached = 0;  // 0 to 3
    int timesPlayed = 0, timesCompleted = 0;
    std::vector<std::string> rewardsEarned;
    bool earned3StarsOnFirstTry = false;

    // These parse the id anew at each call. An empty id gives -1, and one that lacks the field
    // throws, so challengeId must be a full challenge id.
    int getLevel() const { return CampaignUtils::getLevel(challengeId); }
    int getSubLevel() const { return CampaignUtils::getSubLevel(challengeId); }
    int getChallenge() const { return CampaignUtils::getChallenge(challengeId); }
    bool doesUserHaveMaxStars() const { return maxStarsReached == 3; }
    bool didUserCompleteChallenge() const { return maxStarsReached > 0; }
};

struct CampaignUserData {
    static void describe(TypeDescription<CampaignUserData>& type);
    OrderedMap<std::string, CampaignUserProgression> unlockedLevels;    // and sub-levels
    OrderedMap<std::string, CampaignUserChallenge> unlockedChallenges;  // in the order of unlocking
    // Shared, so copying this record doesn't copy the challenge: both copies then point to the
    // same one.
    std::shared_ptr<CampaignActiveChallenge> activeChallenge;
    bool modeUnlocked = false;

    int getTotalUniqueLevelsCompleted() const;
    int getTotalUniqueChallengeCompletes() const;
    int getTotalUniqueChallengeAttempts() const;
    int getTotalChallengeAttempts() const;
    int getTotalStarsEarned() const;
    int getTotal3StarsOnFirstTry() const;
    int getTotalStarsEarned(int level) const;
    int getTotalChallengeAttemptsForLevel(int level) const;
    int getTotalChallengesCompleteForLevel(int level) const;
    int getNumChallengesForLevel(int level) const;
    // Compares two counts over the unlocked challenges of the level, each of which needs at least
    // one star. Three unlocked and two with stars compares 2 with 3 and is false. Unlocking
    // another challenge can make a complete level incomplete again.
    bool isLevelComplete(int level) const {
        return getTotalChallengesCompleteForLevel(level) == getNumChallengesForLevel(level);
    }
    // The level of the furthest challenge that he has tried.
    int getHighestOverallLevelAttempts() const;
};

// What has changed of it.
struct CampaignSidebandData {
    static void describe(TypeDescription<CampaignSidebandData>& type);
    std::vector<CampaignUserProgression> updatedLevels;
    std::vector<CampaignUserChallenge> updatedChallenges;
    std::shared_ptr<CampaignActiveChallenge> activeChallenge;  // null: there is none any more
    // None is distinct from false here, so a change can leave the mode unmentioned.
    // activeChallenge has no such third state, as its null already has a meaning.
    std::optional<bool> modeUnlocked;
};
