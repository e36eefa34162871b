/*
 * Keeps a strip's transform in step with two points: the rotation runs from the first to the
 * second, the x scale is the width and the z scale the length. In the late stage the points are
 * read again if the object has moved, and then the strip turns to the camera.
 */
#include "game/table/effects/CheapLineRenderer.h"

#include "engine/async/Clock.h"
#include "engine/base/PerRun.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/effects/CameraUtils.h"

void CheapLineRenderer::describe(TypeDescription<CheapLineRenderer>& type) {
    type.name("CheapLineRenderer")
        .base<Component>()
        .field("alignToCamera", &CheapLineRenderer::alignToCamera)
        .field("alignEveryNFrames", &CheapLineRenderer::alignEveryNFrames)
        .field("renderer", &CheapLineRenderer::renderer);
}

void CheapLineRenderer::onFirstFrame() {
    static PerRun<int> nextAlignmentStagger;
    if (!positionHasBeenSet) takePositionsFromObject();
    // Numbers from a shared counter spread the turns of such lines over different frames.
    if (alignEveryNFrames > 1) alignmentStagger = (*nextAlignmentStagger)++;
}

void CheapLineRenderer::takePositionsFromObject() {
    const Vec3 start = transform().position(), size = transform().localScale();
    width = size.x;
    setPositions(start, start + transform().forward() * size.z, false);
}

void CheapLineRenderer::setPositions(Vec3 start, Vec3 end, bool moveTransform) {
    // Must precede setBillboardScale, which needs a width and overwrites the scale it is taken
    // from here.
    if (!width) width = transform().localScale().x;
    startPt = start;
    endPt = end;
    positionHasBeenSet = true;
    if (moveTransform) transform().setPosition(start);
    if (isTurnToAlign()) setBillboardRotation();
    setBillboardScale();
}

void CheapLineRenderer::setWidth(float value) {
    width = value;
    if (positionHasBeenSet) setBillboardScale();
}

void CheapLineRenderer::setProbeAnchor(Transform* anchor) { renderer->probeAnchor = anchor; }
void CheapLineRenderer::setVisibility(bool isVisible) { renderer->setEnabled(isVisible); }
void CheapLineRenderer::applyBlock() { renderer->setBlock(block); }

bool CheapLineRenderer::isTurnToAlign() const {
    // With alignEveryNFrames 3 and a stagger of 1, frames 2, 5 and 8 are turns; the first test
    // also keeps zero out of the modulo.
    return alignEveryNFrames < 2 || (gameClock().frameCount() + alignmentStagger) % alignEveryNFrames == 0;
}

void CheapLineRenderer::setBillboardScale() { transform().setLocalScale({*width, 1, distance(startPt, endPt)}); }

void CheapLineRenderer::setBillboardRotation() {
    // Equal points give no direction, so the last rotation stays.
    if (endPt != startPt) transform().setRotation(lookRotation(endPt - startPt, cameraDir));
}

void CheapLineRenderer::onLate() {
    if (!renderer->enabled()) return;
    // A start set without moveTransform therefore lasts only if it matches the object's position.
    if (!equal(transform().position(), startPt)) takePositionsFromObject();
    const Transform* const camera = CameraUtils::getCurrentCameraTransform(CameraUtils::getCameraSource());
    if (!alignToCamera || !camera || !isTurnToAlign()) return;
    cameraDir = normalize(camera->position() - (startPt + endPt) / 2);
    setBillboardRotation();
}
