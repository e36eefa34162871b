/*
 * Builds the resource paths of a table's light rig and reflection probes and loads them through
 * the asset source. Each path passes through constructAssetPath, which decides whether bundles are
 * bypassed. Both loaders turn an Exception into an empty result, so callers test what they get
 * instead of catching. The chosen generation of rigs is shared state and affects the paths built
 * after it changes.
 */
#include "game/table/render/loading/CustomizationLoadingUtil.h"

#include "engine/base/Exception.h"
#include "engine/base/PerRun.h"
#include "engine/graphics/ReflectionProbe.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "game/table/render/loading/AssetSource.h"

namespace CustomizationLoadingUtil {

namespace {

struct Generation {
    bool isSecond = true;
};
PerRun<Generation> lighting;

std::string probePath(const std::string& table, TableReflectionType type) {
    const char* const kind = type == TableReflectionType::RoomProbe ? "Room" : "Ball";
    return constructAssetPath("PoolTables/" + table + "/Lighting/" + kind + " Reflection Probe");
}

}  // namespace

void setV2Lighting(bool isOn) { lighting->isSecond = isOn; }
bool getV2Lighting() { return lighting->isSecond; }

// For the table "Oak" this gives PoolTables/Oak/Lighting/LightRigV2_Oak, or LightRig_Oak at the
// end when the second generation is off.
std::string lightRigResourcePath(const std::string& table) {
    return "PoolTables/" + table + "/Lighting/LightRig" + (getV2Lighting() ? "V2" : "") + "_" + table;
}

// Matches the word anywhere in the path and minds capitals: "PoolTables/Arena1/..." is found,
// "arena1" is not.
bool pathIsBurntIn(const std::string& resourcePath) { return resourcePath.find("Arena") != std::string::npos; }

std::string constructAssetPath(const std::string& resourcePath) {
    return assetSource().constructAssetPath(pathIsBurntIn(resourcePath), resourcePath);
}

// Names the rig of the generation in force now; the ball probe is not among the requirements.
std::vector<std::string> requiredResourcesFor(const std::string& table) {
    return {constructAssetPath(lightRigResourcePath(table)), probePath(table, TableReflectionType::RoomProbe)};
}

Task<Transform*> loadLightRig(Ref<Transform> root, std::string table) {
    try {
        Object* const rig = co_await instantiateTemplateAsync(constructAssetPath(lightRigResourcePath(table)));
        // The root may have been destroyed during the wait. The rig has no parent yet, so it has
        // to be destroyed here.
        if (!root) {
            destroy(rig);
            co_return nullptr;
        }
        rig->setParent(&root->object());
        rig->transform().setLocalPosition({});
        co_return &rig->transform();
    } catch (const Exception&) {
        co_return nullptr;  // not every table has one
    }
}

Task<PrebakedProbe> loadPrebakedReflectionProbe(std::string table, TableReflectionType type) {
    try {
        PrebakedProbe found;
        found.source = co_await assetSource().load(probePath(table, type));
        // A template without the component leaves the probe null, and the result then counts as
        // false although its source is set.
        if (found.source) found.probe = found.source->root().getComponent<ReflectionProbe>();
        co_return found;
    } catch (const Exception&) {
        co_return PrebakedProbe();
    }
}

}  // namespace CustomizationLoadingUtil
