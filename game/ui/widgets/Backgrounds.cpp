/*
 * Both screens are thin handlers: one unloads the view of the Screen layer when told to continue,
 * the other hands a string to its animator as a trigger.
 */
#include "game/ui/widgets/Backgrounds.h"

#include "engine/motion/Animator.h"
#include "engine/types/TypeDescription.h"
#include "game/ui/framework/UIManager.h"

void BackgroundLeagueRewardsController::describe(TypeDescription<BackgroundLeagueRewardsController>& type) {
    type.name("BackgroundLeagueRewardsController")
        .base<UIScreen>()
        .operation("onContinue", &BackgroundLeagueRewardsController::onContinue);
}

void BackgroundLeagueRewardsController::onContinue() {
    UIManager::instance()->unloadViewForLayer(LayerType::Screen).done();
}

void GlobeBackgroundController::describe(TypeDescription<GlobeBackgroundController>& type) {
    type.name("GlobeBackgroundController").base<UIScreen>();
}

void GlobeBackgroundController::setLocation(const std::string& location) {
    // Without an animator the trigger is dropped, not kept for later.
    if (Animator* const globe = animator()) globe->setTrigger(location);
}
