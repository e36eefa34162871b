/*
 * Gathers combinations of shader and keywords and draws each of them once, so that their first use
 * does not fall in the middle of play. Stored variants are checked against the shaders at hand,
 * joined with those found on the preloader's own object, stripped of duplicates and then warmed up
 * together.
 */
#include "game/table/render/shaders/ShaderVariants.h"

#include <algorithm>

#include "engine/graphics/GpuObject.h"
#include "engine/graphics/RenderTarget.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Shader.h"
#include "engine/types/TypeDescription.h"

void SerializedShaderVariant::describe(TypeDescription<SerializedShaderVariant>& type) {
    type.field("shader", &SerializedShaderVariant::shader)
        .field("passType", &SerializedShaderVariant::passType)
        .field("keywords", &SerializedShaderVariant::keywords);
}

// Shader "Lit" in pass 0 with keywords A and B gives "Lit:Normal:A~B". The order of keywords
// counts: B before A is another key.
std::string SerializedShaderVariant::getKey() const {
    std::string key = shader + ':' + (passType == 0 ? "Normal" : std::to_string(passType)) + ':';
    // Compares addresses, not texts, so a repeat of the first keyword still gets its separator.
    for (const std::string& keyword : keywords) key += (&keyword == &keywords.front() ? "" : "~") + keyword;
    return key;
}

std::optional<ShaderVariant> SerializedShaderVariant::getSafeShaderVariant() const {
    const std::shared_ptr<Shader> found = findShader(shader);
    const auto isKnown = [&](const std::string& keyword) { return std::ranges::count(found->keywords, keyword) > 0; };
    // The null test must come first, because isKnown reads the shader. A single unknown keyword
    // rejects the whole variant.
    if (!found || !std::ranges::all_of(keywords, isKnown)) return {};
    return ShaderVariant{found, passType, keywords};
}

bool ShaderVariantCollection::contains(const ShaderVariant& variant) const {
    return std::ranges::count(variants, variant) > 0;
}

void ShaderVariantCollection::warmUp() const {
    if (!canDraw()) return;
    Mesh point("Nothing");
    point.vertices = {{}, {}, {}};
    // All three corners are the same point, so the triangle has no area and leaves no mark on the
    // screen.
    point.triangles() = {0, 1, 2};
    point.apply();
    for (const ShaderVariant& variant : variants) {
        Material material(variant.shader);
        for (const std::string& keyword : variant.keywords) material.setKeyword(keyword, true);
        const DrawItem item{.mesh = &point, .material = &material};
        draw({.target = &screenTarget(), .viewport = Rect{}, .clear = ClearMode::nothing}, {&item, 1});
    }
}

void addSafeVariants(const std::vector<SerializedShaderVariant>& variants, ShaderVariantCollection& collection) {
    for (const SerializedShaderVariant& stored : variants)
        if (auto variant = stored.getSafeShaderVariant(); variant && !collection.contains(*variant))
            collection.add(std::move(*variant));
}

std::vector<SerializedShaderVariant> ShaderVariantUtils::getSerializedShaderVariantArrayUsedByObject(
    const Object& object) {
    std::vector<SerializedShaderVariant> variants;
    std::set<std::string> keys;
    for (const Renderer* const renderer : object.getComponentsInChildren<Renderer>(true))
        for (const auto& material : renderer->sharedMaterials) {
            if (!material || !material->shader) continue;
            SerializedShaderVariant variant{material->shader->name, 0, {}};
            // Walks the shader's list rather than the material's, so equal sets of keywords come
            // out in the same order and share a key.
            for (const std::string& keyword : material->shader->keywords)
                if (material->isKeywordOn(keyword)) variant.keywords.push_back(keyword);
            if (keys.insert(variant.getKey()).second) variants.push_back(std::move(variant));
        }
    return variants;
}

void ShaderPreloader::describe(TypeDescription<ShaderPreloader>& type) {
    type.name("ShaderPreloader").base<Component>().field("collections", &ShaderPreloader::collections);
}

void ShaderPreloader::onFirstFrame() {
    ShaderVariantCollection all;
    // The stored lists go first; what the object's own materials add is only what is not there
    // yet.
    for (const auto& collection : collections) addSafeVariants(collection, all);
    addSafeVariants(ShaderVariantUtils::getSerializedShaderVariantArrayUsedByObject(object()), all);
    all.warmUp();
}
