/*
 * Hands the room's camera settings to the cameras and the render effects at the start of a match,
 * and clears away the lights used for making the room.
 */
#include "game/table/render/room/PoolEnvironment.h"

#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/cameras/PoolCameraManager.h"
#include "game/table/render/postfx/PoolCameraRenderEffects.h"
#include "game/table/render/room/MenuTable.h"

void PoolEnvironment::describe(TypeDescription<PoolEnvironment>& type) {
    type.name("PoolEnvironment")
        .base<Component>()
        .field("roomSetup", &PoolEnvironment::roomSetup)
        .field("editorLightRigRoot", &PoolEnvironment::editorLightRigRoot);
}

void PoolEnvironment::setupRoom(const PoolRoomSetup& setup) {
    if (auto* const cameras = PoolCameraManager::instance()) cameras->applyRoomSettings(setup.CameraSetup);
    if (auto* const effects = PoolCameraRenderEffects::instance()) effects->applyRoomSettings(setup.CameraSetup);
}

void PoolEnvironment::onFirstFrame() {
    // A menu table has to be current before this frame, or the room takes itself for one in a
    // match.
    context = MenuTable::current() ? SceneContext::FrontEnd : SceneContext::InGame;
    if (roomSetup && context == SceneContext::InGame) setupRoom(*roomSetup);
    // The rig goes in the menus too, with or without a record.
    if (editorLightRigRoot) destroy(&editorLightRigRoot->object());
}
