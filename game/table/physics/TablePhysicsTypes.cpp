/*
 * Registers the components and records of the table's physics, and names its layers, in one call.
 * The registered types come with describe methods spread over several files. The loader for table
 * files is added in the same call, because reading PoolTableTemplates loads such files; so this
 * has to run before those templates are read.
 */
#include "engine/types/TypeDescription.h"
#include "game/table/physics/BallListener.h"
#include "game/table/physics/GameLayers.h"
#include "game/table/physics/PhysicsManager.h"
#include "game/table/physics/Pocket.h"
#include "game/table/physics/PocketListener.h"
#include "game/table/physics/PoolBall.h"
#include "game/table/physics/PoolEngineData.h"
#include "game/table/physics/RailListener.h"
#include "game/table/physics/SimulationJson.h"
#include "game/table/physics/TemplateParser.h"
#include "game/table/physics/simulation/PoolTableTemplates.h"

void registerTablePhysicsTypes() {
    GameLayers::nameLayers();
    registerType<PoolBall>();
    registerType<BallListener>();
    registerType<BallSounds>();
    registerType<DeterminsticBallPhysicsHandler>();
    registerType<RailListener>();
    registerType<PocketListener>();
    registerType<Pocket>();
    registerType<TemplateParser>();
    registerType<PhysicsManager>();
    registerType<PoolEngineData>();
    registerType<PoolTableTemplates>();
    addTableFileLoader();
}
