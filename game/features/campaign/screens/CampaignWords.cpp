/*
 * Turns levels and challenges into the localized words and the sprites that the campaign's screens
 * show. Text keys and sprite paths are built from ids and numbers, so renaming an id in the data
 * also changes which text is looked up.
 */
#include "game/features/campaign/screens/CampaignWords.h"

#include "engine/graphics/Sprite.h"
#include "engine/scene/Resources.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/features/campaign/api/CampaignServiceApi.h"

CampaignServiceApi& campaignService() { return service<CampaignServiceApi>(); }

std::string levelHeader(int level) { return localized("campaign.level", {{"level", std::to_string(level)}}); }
// An id of dock reads the key campaign.dock-name here, and campaign.dock-desc for the theme.
std::string levelName(const CampaignProgressionItem& level) { return localized("campaign." + level.id + "-name"); }
std::string levelTheme(const CampaignProgressionItem& level) { return localized("campaign." + level.id + "-desc"); }

std::string challengeHeader(const CampaignChallengeConfig& config) {
    return localized("campaign.campaignModal.title", {{"number", std::to_string(config.metadata.number)}});
}

// The key is tested before it is read, so that a challenge without a name gives an empty string.
std::string challengeName(const CampaignChallengeConfig& config) {
    const std::string key = "campaign." + config.id + "-name";
    return LocManager::instance()->hasTranslation(key) ? localized(key) : "";
}

std::shared_ptr<Sprite> sceneOfLevel(int level) {
    return resources().load<Sprite>("art/scenes/tour-" + std::to_string(level));
}

std::shared_ptr<Sprite> starSprite(bool isEarned) {
    return resources().load<Sprite>(isEarned ? "art/currency/star" : "art/currency/star-empty");
}

// A challenge the user has no record of counts as 0 stars.
int starsReachedIn(const CampaignChallengeConfig& config) {
    const auto record = campaignService().getCampaignUserChallenge(config.id);
    return record ? record->maxStarsReached : 0;
}
