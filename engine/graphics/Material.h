// How a surface is drawn: a shader and the values for it.
#pragma once
#include <map>
#include <set>
#include <string>

#include "engine/graphics/PropertySet.h"
#include "engine/types/Described.h"

class Shader;

class Material : public PropertySet {
public:
    explicit Material(std::shared_ptr<Shader> shader = nullptr, std::string name = {});

    // Templates name a material's file, or write it where it is used: {shader: Lit, colors: {_Color: #804020}}.
    static void describe(TypeDescription<Material>& type);

    std::string name;
    std::shared_ptr<Shader> shader;  // none draws the stand-in
    int renderQueue;                 // the shader's at first; from 2500 on drawn back to front

    void setKeyword(std::string_view keyword, bool on);
    bool isKeywordOn(std::string_view keyword) const;
    std::shared_ptr<Material> copy() const;

    const PropertyValue* find(PropertyId id) const override;

private:
    std::string shaderName() const;
    void setShaderName(const std::string& name);
    std::map<std::string, Color> colors() const;
    std::map<std::string, float> floats() const;
    std::map<std::string, Vec4> vectors() const;
    std::map<std::string, std::shared_ptr<Texture>> textures() const;
    void setColors(const std::map<std::string, Color>& values);
    void setFloats(const std::map<std::string, float>& values);
    void setVectors(const std::map<std::string, Vec4>& values);
    void setTextures(const std::map<std::string, std::shared_ptr<Texture>>& values);
    std::set<std::string, std::less<>> keywords;
};
