/*
 * Keeps the 32 layer names in one static table whose index is the layer number, and finds numbers
 * and masks by searching it from the front. An empty string marks an unnamed layer; searches and
 * lists pass over it.
 */
#include "engine/scene/Layers.h"

#include <array>

namespace {
std::array<std::string, 32>& names() {
    static std::array<std::string, 32> all{"Default"};
    return all;
}
}  // namespace

// Throws std::out_of_range outside 0 to 31.
void nameLayer(int layer, std::string name) { names().at(layer) = std::move(name); }

const std::string& nameOfLayer(int layer) { return names().at(layer); }

std::string namesOfLayers() {
    std::string all;
    for (const std::string& name : names()) {
        if (name.empty()) continue;
        all += all.empty() ? "" : " ";
        all += name;
    }
    return all;
}

std::optional<int> layerByName(std::string_view name) {
    for (int layer = 0; layer < 32; ++layer)
        if (!name.empty() && names()[layer] == name) return layer;
    return {};
}

LayerMask maskOf(std::initializer_list<std::string_view> wanted) {
    LayerMask mask = 0;
    for (const std::string_view name : wanted)
        if (const auto layer = layerByName(name)) mask |= maskOf(*layer);
    return mask;
}
