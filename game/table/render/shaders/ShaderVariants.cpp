#include "game/table/render/shaders/ShaderVariants.h"

#include <algorithm>

#include "engine/graphics/Shader.h"
#include "engine/types/TypeDescription.h"

void SerializedShaderVariant::describe(TypeDescription<SerializedShaderVariant>& type) {
    type.field("shader", &SerializedShaderVariant::shader)
        .field("passType", &SerializedShaderVariant::passType)
        .field("keywords", &SerializedShaderVariant::keywords);
}

std::string SerializedShaderVariant::getKey() const {
    std::string key = shader + ':' + (passType == 0 ? "Normal" : std::to_string(passType)) + ':';
    for (const std::string& keyword : keywords) key += (&keyword == &keywords.front() ? "" : "~") + keyword;
    return key;
}

std::optional<ShaderVariant> SerializedShaderVariant::getSafeShaderVariant() const {
    const std::shared_ptr<Shader> found = findShader(shader);
    const auto isKnown = [&](const std::string& keyword) { return std::ranges::count(found->keywords, keyword) > 0; };
    if (!found || !std::ranges::all_of(keywords, isKnown)) return {};
    return ShaderVariant{found, passType, keywords};
}

bool ShaderVariantCollection::contains(const ShaderVariant& variant) const {
    return std::ranges::count(variants, variant) > 0;
}

void ShaderPreloader::describe(TypeDescription<ShaderPreloader>& type) {
    type.name("ShaderPreloader").base<Component>();
}

void ShaderPreloader::onFirstFrame() {
    for (const auto& collection : collections)
        if (collection) collection->warmUp();
}
