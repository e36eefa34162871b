/*
 * Stores shader values as they are set and counts down to a single push. Each setter writes into
 * the shared set and asks for an update; the late step waits until it is due and lets the derived
 * class hand the set to its renderers. Values written straight through block() ask for nothing, so
 * they need a call of setUpdateDelay or a later setter.
 */
#include "game/table/render/shaders/BasePropertyBlockController.h"

#include "engine/types/TypeDescription.h"

void BasePropertyBlockController::describe(TypeDescription<BasePropertyBlockController>& type) {
    type.base<Component>();
}

// With a push due in 3 frames, asking for 1 brings it forward and asking for 5 leaves it. With
// none pending, the old count is ignored.
void BasePropertyBlockController::setUpdateDelay(int allowFrameDelay) {
    if (!hasUpdate || allowFrameDelay < framesUntilUpdate) framesUntilUpdate = allowFrameDelay;
    hasUpdate = true;
}

void BasePropertyBlockController::setColor(PropertyId id, Color value, int delay) {
    values.setColor(id, value);
    setUpdateDelay(delay);
}
void BasePropertyBlockController::setInt(PropertyId id, int value, int delay) {
    values.setInt(id, value);
    setUpdateDelay(delay);
}
void BasePropertyBlockController::setFloat(PropertyId id, float value, int delay) {
    values.setFloat(id, value);
    setUpdateDelay(delay);
}
void BasePropertyBlockController::setFloatArray(PropertyId id, std::vector<float> value, int delay) {
    values.setFloatArray(id, std::move(value));
    setUpdateDelay(delay);
}
void BasePropertyBlockController::setVector(PropertyId id, Vec3 value, int delay) {
    setVector(id, Vec4{value.x, value.y, value.z, 0}, delay);
}
void BasePropertyBlockController::setVector(PropertyId id, Vec4 value, int delay) {
    values.setVector(id, value);
    setUpdateDelay(delay);
}
void BasePropertyBlockController::setVectorArray(PropertyId id, std::vector<Vec4> value, int delay) {
    values.setVectorArray(id, std::move(value));
    setUpdateDelay(delay);
}
void BasePropertyBlockController::setMatrix(PropertyId id, const Matrix4& value, int delay) {
    values.setMatrix(id, value);
    setUpdateDelay(delay);
}
void BasePropertyBlockController::setMatrixArray(PropertyId id, std::vector<Matrix4> value, int delay) {
    values.setMatrixArray(id, std::move(value));
    setUpdateDelay(delay);
}
void BasePropertyBlockController::setTexture(PropertyId id, std::shared_ptr<Texture> value, int delay) {
    if (!value) return;
    values.setTexture(id, std::move(value));
    setUpdateDelay(delay);
}
void BasePropertyBlockController::setTextureScale(PropertyId id, Vec2 value, int delay) {
    setVector(id, Vec4{value.x, value.y, 0, 0}, delay);
}

void BasePropertyBlockController::onLate() {
    // The count is tested before it drops: a delay of 0 is pushed in this frame's late step, a
    // delay of 2 in the third.
    if (!hasUpdate || framesUntilUpdate-- >= 1) return;
    applyPropertyBlock();
    hasUpdate = false;
    framesUntilUpdate = 0;
}
