// How the campaign's screens name and picture levels and challenges.
#pragma once
#include <memory>
#include <string>

class CampaignServiceApi;
struct CampaignChallengeConfig;
struct CampaignProgressionItem;
struct Sprite;

CampaignServiceApi& campaignService();

std::string levelHeader(int level);                                  // Level 2
std::string levelName(const CampaignProgressionItem& level);         // Harbour Lights
std::string levelTheme(const CampaignProgressionItem& level);        // Marked pockets
std::string challengeHeader(const CampaignChallengeConfig& config);  // Challenge 14
std::string challengeName(const CampaignChallengeConfig& config);    // Far quay; empty for one without a name

std::shared_ptr<Sprite> sceneOfLevel(int level);
std::shared_ptr<Sprite> starSprite(bool isEarned);
int starsReachedIn(const CampaignChallengeConfig& config);
