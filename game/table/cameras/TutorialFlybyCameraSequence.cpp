#include "game/table/cameras/TutorialFlybyCameraSequence.h"

#include "engine/motion/Animator.h"

void TutorialFlybyCameraSequence::onWake() { animator->setEnabled(false); }

void TutorialFlybyCameraSequence::onEnter() {
    PoolCameraSequence::onEnter();
    animator->setEnabled(true);
}

void TutorialFlybyCameraSequence::onExit() {
    PoolCameraSequence::onExit();
    animator->setEnabled(false);
}
