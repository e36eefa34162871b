// Which forms of its shaders a part of the table needs, so that they are ready before they are first drawn.
#pragma once
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

class Object;
class Shader;

struct ShaderVariant {
    std::shared_ptr<Shader> shader;
    int passType = 0;
    std::vector<std::string> keywords;
    bool operator==(const ShaderVariant&) const = default;
};

// As parts store it.
struct SerializedShaderVariant {
    static void describe(TypeDescription<SerializedShaderVariant>& type);
    std::string shader;
    int passType = 0;  // 0 is the ordinary one
    std::vector<std::string> keywords;

    std::string getKey() const;
    // None when there is no such shader any more, or when it doesn't know one of the keywords.
    std::optional<ShaderVariant> getSafeShaderVariant() const;
};

class ShaderVariantCollection {
public:
    bool contains(const ShaderVariant& variant) const;
    void add(ShaderVariant variant) { variants.push_back(std::move(variant)); }
    std::size_t size() const { return variants.size(); }
    // Has the driver build them now, by drawing nothing with each.
    void warmUp() const;

private:
    std::vector<ShaderVariant> variants;
};

// Adds what the shaders still have and the collection lacks.
void addSafeVariants(const std::vector<SerializedShaderVariant>& variants, ShaderVariantCollection& collection);

namespace ShaderVariantUtils {
// The variants of all renderers in and below it, also of inactive ones; each variant once.
std::vector<SerializedShaderVariant> getSerializedShaderVariantArrayUsedByObject(const Object& object);
}  // namespace ShaderVariantUtils

// Warms up its collections and what its own object draws with, so that the first effect of a match doesn't stall it.
class ShaderPreloader : public Component {
public:
    static void describe(TypeDescription<ShaderPreloader>& type);
    std::vector<std::vector<SerializedShaderVariant>> collections;

protected:
    void onFirstFrame() override;
};
