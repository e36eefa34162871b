// The layers of objects by name. Cameras and casts choose them by mask.
#pragma once
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

using LayerMask = std::uint32_t;
constexpr LayerMask allLayers = ~LayerMask(0);

constexpr LayerMask maskOf(int layer) { return LayerMask(1) << layer; }
// The game names its 32 layers once; layer 0 is "Default" from the start.
void nameLayer(int layer, std::string name);
std::optional<int> layerByName(std::string_view name);
const std::string& nameOfLayer(int layer);
std::string namesOfLayers();  // for messages
// Unknown names are left out.
LayerMask maskOf(std::initializer_list<std::string_view> names);
