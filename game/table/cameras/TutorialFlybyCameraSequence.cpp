/*
 * Lets an animator run only while its camera sequence is entered: onWake switches it off, onEnter
 * on and onExit off again.
 */
#include "game/table/cameras/TutorialFlybyCameraSequence.h"

#include "engine/motion/Animator.h"
#include "engine/types/TypeDescription.h"

void TutorialFlybyCameraSequence::describe(TypeDescription<TutorialFlybyCameraSequence>& type) {
    type.name("TutorialFlybyCameraSequence")
        .base<PoolCameraSequence>()
        .field("animator", &TutorialFlybyCameraSequence::animator);
}

// An animator enabled in the scene would otherwise play before the view is entered.
void TutorialFlybyCameraSequence::onWake() { animator->setEnabled(false); }

void TutorialFlybyCameraSequence::onEnter() {
    PoolCameraSequence::onEnter();
    animator->setEnabled(true);
}

void TutorialFlybyCameraSequence::onExit() {
    PoolCameraSequence::onExit();
    animator->setEnabled(false);
}
