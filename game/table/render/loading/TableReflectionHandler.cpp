/*
 * Gives the probes of the table and the balls their cubemaps, either prebaked ones from the
 * table's folder or one rendered at run time. loadReflectionProbes fills or clears both handles,
 * and bakeMissingReflectionProbes judges by what it left, so it belongs after the load. A bake is
 * a routine over several frames: the table probe renders its surroundings, blurs them into a
 * target that it keeps, and lends the result to the ball probe.
 */
#include "game/table/render/loading/TableReflectionHandler.h"

#include "engine/async/Routine.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/ReflectionProbe.h"
#include "engine/graphics/Shader.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/table/render/quality/RenderQualityManager.h"
#include "game/table/render/reflections/RuntimeCubemapUtil.h"
#include "game/table/render/utils/Pool3DArtLayers.h"

void TableReflectionProbeHandle::describe(TypeDescription<TableReflectionProbeHandle>& type) {
    type.field("root", &TableReflectionProbeHandle::root)
        .field("probe", &TableReflectionProbeHandle::probe)
        .field("resolution", &TableReflectionProbeHandle::resolution)
        .field("applyConvolutionInOneFrame", &TableReflectionProbeHandle::applyConvolutionInOneFrame);
}
void TableReflectionHandler::describe(TypeDescription<TableReflectionHandler>& type) {
    type.name("TableReflectionHandler")
        .base<Component>()
        .field("tableProbe", &TableReflectionHandler::tableProbe)
        .field("ballProbe", &TableReflectionHandler::ballProbe);
}

// Without a source the probe keeps what it shows; emptying it takes clearReflectionProbe.
void TableReflectionProbeHandle::setReflectionProbe(const ReflectionProbe* source) {
    if (!source || !probe) return;
    probe->texture = source->texture;
    probe->intensity = source->intensity;
}
void TableReflectionProbeHandle::clearReflectionProbe() {
    if (!probe) return;
    probe->texture = nullptr;
    probe->intensity = 0;
}

// A handle that has no probe does not count as empty, so no bake starts on its account.
bool TableReflectionProbeHandle::isEmpty() const { return probe && !probe->texture; }

TargetDescription TableReflectionProbeHandle::getRenderTextureDescriptor() const {
    return {.width = resolution, .height = resolution, .mips = true, .automaticMips = false, .cube = true};
}

void TableReflectionProbeHandle::startBake() {
    if (!probe || !root) return;
    const TargetDescription description = getRenderTextureDescriptor();
    if (!runtimeCubemapTexture) runtimeCubemapTexture = std::make_shared<RenderTarget>(description);
    if (!runtimeCubeBlur) runtimeCubeBlur = std::make_shared<Material>(findShader("Hidden/CubeBlur"));
    sharp = temporaryTarget(description);
    RuntimeCubemapUtil::renderSurroundings(
        root->position(), Pool3DArtLayers::cENVIRONMENT() | Pool3DArtLayers::cENVIRONMENT_CAN_REFLECT(), *sharp);
    sharp->makeMips();
    probe->texture = sharp;
    probe->intensity = 5;  // the picture of a dim room ends at white, long before its lamps do
    nextMip = 0;
}

// Unless all mips are blurred at once, each call blurs one and returns true while more are left.
// With eight mips, calls one to seven return true; the eighth blurs mip 7, shows the finished
// target and returns false. The intensity stays as startBake set it.
bool TableReflectionProbeHandle::bakeNextMip() {
    using namespace RuntimeCubemapUtil;
    if (!sharp) return false;
    if (applyConvolutionInOneFrame) {
        applySpecularBlurToAllMips(*sharp, *runtimeCubemapTexture, *runtimeCubeBlur);
        nextMip = runtimeCubemapTexture->mipCount();
    } else {
        applySpecularBlurToSingleMip(*sharp, *runtimeCubemapTexture, *runtimeCubeBlur, nextMip++);
    }
    if (nextMip < runtimeCubemapTexture->mipCount()) return true;
    // The probe moves to the finished target before the sharp one is given back, so it does not
    // show a released picture.
    if (probe) probe->texture = runtimeCubemapTexture;
    releaseTemporary(std::move(sharp));
    return false;
}

void TableReflectionProbeHandle::dispose() {
    if (runtimeCubemapTexture) runtimeCubemapTexture->release();
    runtimeCubemapTexture.reset();
    runtimeCubeBlur.reset();
}

ReflectionProbe* TableReflectionHandler::tableReflectionProbe() const {
    Object* const found = findObject("Table_Reflection_Probe");
    return found ? found->getComponent<ReflectionProbe>() : nullptr;
}

// A newer request may arrive during either load, so the token is tested after each one, before a
// probe is touched. Balls without a picture of their own take the room's; with neither, their
// probe is cleared.
Task<> TableReflectionHandler::loadReflectionProbes(std::string table, CancellationToken overtaken) {
    using namespace CustomizationLoadingUtil;
    const PrebakedProbe room = co_await loadPrebakedReflectionProbe(table, TableReflectionType::RoomProbe);
    if (overtaken.isCancelled()) co_return;
    room ? tableProbe.setReflectionProbe(room.probe) : tableProbe.clearReflectionProbe();
    // This replaces the table's picture alone; the balls still get a prebaked one.
    if (overrideTableReflection()) tableProbe.setReflectionProbe(tableReflectionProbe());

    const PrebakedProbe ball = co_await loadPrebakedReflectionProbe(table, TableReflectionType::BallProbe);
    if (overtaken.isCancelled()) co_return;
    if (ball || room)
        ballProbe.setReflectionProbe(ball ? ball.probe : room.probe);
    else
        ballProbe.clearReflectionProbe();
}

// Only the table's probe is asked. The bake then replaces the balls' picture too, even a prebaked
// one.
void TableReflectionHandler::bakeMissingReflectionProbes() {
    if (tableProbe.isEmpty()) bakeDynamicReflectionProbes();
}

void TableReflectionHandler::bakeDynamicReflectionProbes() { startRoutine(bakeAll()); }

// Both stand above the middle of the table and see the same room, so one picture serves them.
Routine TableReflectionHandler::bakeAll() {
    const auto begin = [this](bool isBaking) {
        if (auto* const loader = getComponent<TableLoader>()) loader->setSlateBackfaceCulling(!isBaking);
        if (auto* const quality = RenderQualityManager::instance())
            isBaking ? quality->onPreBakeRefProbes.raise() : quality->onPostBakeRefProbes.raise();
    };
    begin(true);
    co_yield nextFrame();
    tableProbe.startBake();
    while (tableProbe.bakeNextMip()) co_yield nextFrame();
    // Copied only after the last mip, when the table's probe shows the lasting target and no
    // longer the temporary one.
    ballProbe.setReflectionProbe(tableProbe.probe.get());
    co_yield nextFrame();
    begin(false);
}

// The ball probe borrows its pictures and never bakes, so only the table's handle has a target to
// free.
void TableReflectionHandler::onDestroy() {
    tableProbe.dispose();
    ballProbe.dispose();
}
