/*
 * Holds a surface's shader, queue and keywords on top of the values of its property set. Its own
 * values hide the shader's defaults. Its description shows the values as four maps by name, one
 * for each type: reading sorts the set's entries into them, and writing turns the names back into
 * property ids.
 */
#include "engine/graphics/Material.h"

#include "engine/graphics/Shader.h"
#include "engine/graphics/Texture.h"
#include "engine/types/TypeDescription.h"

namespace {

template<class T>
using Values = std::map<std::string, T>;

// Takes just the entries that hold a T, so a value turns up in the map of its own type and no
// other.
template<class T>
Values<T> valuesOf(const Material& material) {
    Values<T> values;
    for (const PropertySet::Entry& entry : material.all())
        if (const T* value = std::get_if<T>(&entry.value)) values[propertyName(entry.id)] = *value;
    return values;
}

}  // namespace

// The queue is read from the member, as the parameter has been moved from by then; this relies on
// shader being declared before renderQueue.
Material::Material(std::shared_ptr<Shader> newShader, std::string name)
    : name(std::move(name)), shader(std::move(newShader)), renderQueue(shader ? shader->queue : 2000) {}

void Material::setKeyword(std::string_view keyword, bool on) {
    if (on)
        keywords.emplace(keyword);
    else if (const auto found = keywords.find(keyword); found != keywords.end())
        keywords.erase(found);
}

bool Material::isKeywordOn(std::string_view keyword) const { return keywords.contains(keyword); }
// The copy has its own keywords and queue but shares the shader.
std::shared_ptr<Material> Material::copy() const { return std::make_shared<Material>(*this); }

// Null if neither knows the id. A default belongs to the shader, so its pointer lasts no longer
// than that.
const PropertyValue* Material::find(PropertyId id) const {
    if (const PropertyValue* own = findOwn(id)) return own;
    const ShaderProperty* property = shader ? shader->property(id) : nullptr;
    return property ? &property->fallback : nullptr;
}

std::string Material::shaderName() const { return shader ? shader->name : ""; }

// Replaces the queue as well, so a queue that differs from the shader's must be set afterwards.
void Material::setShaderName(const std::string& shaderName) {
    shader = findShader(shaderName);
    if (!shader) throw Exception("there is no shader \"" + shaderName + "\"");
    renderQueue = shader->queue;
}

std::map<std::string, Color> Material::colors() const { return valuesOf<Color>(*this); }
std::map<std::string, float> Material::floats() const { return valuesOf<float>(*this); }
std::map<std::string, Vec4> Material::vectors() const { return valuesOf<Vec4>(*this); }
std::map<std::string, std::shared_ptr<Texture>> Material::textures() const {
    return valuesOf<std::shared_ptr<Texture>>(*this);
}

// Adds or replaces the named values; others that were set before stay.
void Material::setColors(const std::map<std::string, Color>& values) {
    for (const auto& [property, value] : values) setColor(propertyId(property), value);
}
void Material::setFloats(const std::map<std::string, float>& values) {
    for (const auto& [property, value] : values) setFloat(propertyId(property), value);
}
void Material::setVectors(const std::map<std::string, Vec4>& values) {
    for (const auto& [property, value] : values) setVector(propertyId(property), value);
}
void Material::setTextures(const std::map<std::string, std::shared_ptr<Texture>>& values) {
    for (const auto& [property, value] : values) setTexture(propertyId(property), value);
}

void Material::describe(TypeDescription<Material>& type) {
    type.name("Material")
        .field("name", &Material::name)
        .property("shader", &Material::shaderName, &Material::setShaderName)
        .field("queue", &Material::renderQueue)
        .field("keywords", &Material::keywords)
        .property("colors", &Material::colors, &Material::setColors)
        .property("floats", &Material::floats, &Material::setFloats)
        .property("vectors", &Material::vectors, &Material::setVectors)
        .property("textures", &Material::textures, &Material::setTextures);
}
