#include "game/online/accounts/FacebookServiceApi.h"

void FacebookServiceApi::appEventAchievedLevel(int level) {
    logAppEvent({"fb_mobile_level_achieved", {}, {{"fb_level", level}}});
}

void FacebookServiceApi::appEventActivatedApp() { logAppEvent({"fb_mobile_activate_app"}); }

void FacebookServiceApi::appEventCompletedTutorial(const std::string& tutorial) {
    logAppEvent({"fb_mobile_tutorial_completion", {}, {{"fb_content_id", tutorial}, {"fb_success", 1}}});
}

void FacebookServiceApi::appEventUnlockedAchievement(const std::string& achievement) {
    logAppEvent({"fb_mobile_achievement_unlocked", {}, {{"fb_description", achievement}}});
}

void FacebookServiceApi::appEventSpentCredits(float credits, const std::string& description) {
    logAppEvent({"fb_mobile_spent_credits", credits, {{"fb_content_type", "stuff"}, {"fb_content_id", description}}});
}
