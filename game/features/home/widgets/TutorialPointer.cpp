#include "game/features/home/widgets/TutorialPointer.h"

#include "engine/scene/RectTransform.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/ui/toolkit/TavButton.h"

bool isTutorialStepDue(const char* stepId) {
    return PoolFTUEManager::instanceValid() && !PoolFTUEManager::instance()->isTutorialStepComplete(stepId);
}

bool pointTutorialAt(TavButton& button, const char* stepId) {
    if (!isTutorialStepDue(stepId)) return false;
    // The button's own action comes first, and may have ended the visit of its screen.
    button.onClick.add(button, [stepId] {
        if (isTutorialStepDue(stepId)) PoolFTUEManager::instance()->markTutorialStepComplete(stepId, true);
    });
    PoolFTUEManager::instance()->openFtueStep(stepId, {.tutorialTarget = button.getComponent<RectTransform>()});
    return true;
}
