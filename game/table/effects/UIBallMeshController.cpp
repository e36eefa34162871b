/*
 * Swaps the model under this object for that of a requested cue ball, loading it asynchronously.
 * The path last asked for serves as a ticket that a finished load must still match.
 */
#include "game/table/effects/UIBallMeshController.h"

#include "engine/base/Log.h"
#include "engine/graphics/Renderer.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/errors/NonFatalException.h"

void UIBallMeshController::describe(TypeDescription<UIBallMeshController>& type) {
    type.name("UIBallMeshController").base<BallMeshController>();
}

// The id is taken by value, so it outlives the caller's string while the coroutine waits.
Task<> UIBallMeshController::setup3DCueBall(std::string cueBallId) {
    if (cueBallId.empty()) throw NonFatalException("Could not find image - cueBallImagePath is NULL");
    const std::string path = pathOf(cueBallId, "ui_ball_mesh");
    currentResourceAttemptingToFetch = path;
    const std::shared_ptr<Template> model = co_await load(path);
    // A newer request has replaced the path, or an equal one has finished and cleared it.
    if (!isAlive() || currentResourceAttemptingToFetch != path) co_return;
    currentResourceAttemptingToFetch.clear();
    if (!model) throw NonFatalException("Failed to instantiate prefab async, cueBallPrefabPath = " + path);

    while (object().childCount() > 0) destroy(object().child(0));
    Object& ball = *instantiate(model, &object());
    ball.transform().reset();
    for (Renderer* const renderer : ball.getComponentsInChildren<Renderer>(true))
        for (int slot = 0; slot < std::ssize(renderer->sharedMaterials); ++slot)
            renderer->material(slot).setKeyword("_UI_LIGHT_RIG", true);
}

Task<> UIBallMeshController::initAndSetup3DCueBall(std::string cueBallId) {
    try {
        co_await setup3DCueBall(INIT_CUE_BALL_MESH);
    } catch (const Exception& failure) {
        // A missing plain ball is merely logged; a failure of the requested one below reaches the
        // caller.
        logWarning(failure.what());
    }
    if (isAlive()) co_await setup3DCueBall(std::move(cueBallId));
}
