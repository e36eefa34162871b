#include "engine/graphics/Material.h"

Material::Material(std::shared_ptr<Shader> newShader, std::string name)
    : name(std::move(name)), shader(std::move(newShader)), renderQueue(shader ? shader->queue : 2000) {}

void Material::setKeyword(std::string_view keyword, bool on) {
    if (on)
        keywords.emplace(keyword);
    else if (const auto found = keywords.find(keyword); found != keywords.end())
        keywords.erase(found);
}

const PropertyValue* Material::find(PropertyId id) const {
    if (const PropertyValue* own = findOwn(id)) return own;
    const ShaderProperty* property = shader ? shader->property(id) : nullptr;
    return property ? &property->fallback : nullptr;
}
