// What the campaign's game mode and modals are opened with.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/features/campaign/api/CampaignChallengeConfig.h"
#include "game/online/models/RewardedItem.h"

struct ShotSimResults;

// TemplatePaths::CampaignChallengeGameMode, once the server has the challenge as his active one.
struct ChallengeModeLoadData {
    CampaignChallengeConfig config;
};

// On the event bus, for each shot of a challenge.
struct PoolCampaignUserShotEvent {
    std::shared_ptr<const ShotSimResults> poolCampaignUserShotAction;
};

// What a completed challenge has brought.
struct ProcessedCampaignRewards {
    std::vector<RewardedItem> rewardedItems;  // but for what lies in the case
    std::optional<BagType> bagType;           // of the case that he has won
    RewardedItem caseContent;
};

// TemplatePaths::CampaignModalV2, before a play and after it.
struct ChallengeModalLoadData {
    CampaignChallengeConfig challengeConfig;
    std::function<void()> onPlay = {};  // the server has accepted a play that began here

    int starsEarned = -1;      // after a play 0 to 3
    std::string verdict = {};  // why it was lost, if that is known
    std::optional<ProcessedCampaignRewards> rewardResults = {};
    std::function<void()> onReplay = {}, onContinue = {};
};

// TemplatePaths::CampaignObjectivesModal. The modal of a locked challenge takes the configuration alone.
struct ChallengeObjectivesLoadData {
    CampaignChallengeConfig challengeConfig;
    int starsEarned = 0;  // so far
};

// TemplatePaths::BadgeRevealModal
struct BadgeRevealLoadData {
    std::string badgeName;
    std::string badgeSprite;  // in Images/badges
    int badgeLevel = 0;
};

// TemplatePaths::CampaignLevelUnlockedModal
struct LevelUnlockedLoadData {
    int level = 0;
};
