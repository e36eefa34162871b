// The paths of a table's light rig and reflections, and how they are loaded. What is missing is simply absent.
#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/async/Task.h"
#include "engine/scene/Transform.h"

class ReflectionProbe;
class Template;

enum class TableReflectionType { RoomProbe, BallProbe };

namespace CustomizationLoadingUtil {

std::string lightRigResourcePath(const std::string& table);
// Arena tables always come with the application.
bool pathIsBurntIn(const std::string& resourcePath);
std::string constructAssetPath(const std::string& resourcePath);
std::vector<std::string> requiredResourcesFor(const std::string& table);

Task<Transform*> loadLightRig(Ref<Transform> root, std::string table);

// The probe stands in the template, which has to be kept for it.
struct PrebakedProbe {
    std::shared_ptr<Template> source;
    ReflectionProbe* probe = nullptr;
    explicit operator bool() const { return probe; }
};
Task<PrebakedProbe> loadPrebakedReflectionProbe(std::string table, TableReflectionType reflectionType);

// Chooses the second generation of light rigs, as from the start.
void setV2Lighting(bool isOn);
bool getV2Lighting();

}  // namespace CustomizationLoadingUtil
