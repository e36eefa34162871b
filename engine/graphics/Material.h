// How a surface is drawn: a shader and the values for it.
#pragma once
#include <set>

#include "engine/graphics/Shader.h"

class Material : public PropertySet {
public:
    explicit Material(std::shared_ptr<Shader> shader = nullptr, std::string name = {});

    std::string name;
    std::shared_ptr<Shader> shader;  // none draws the stand-in
    int renderQueue;                 // the shader's at first; from 2500 on drawn back to front

    void setKeyword(std::string_view keyword, bool on);
    bool isKeywordOn(std::string_view keyword) const { return keywords.contains(keyword); }
    std::shared_ptr<Material> copy() const { return std::make_shared<Material>(*this); }

    const PropertyValue* find(PropertyId id) const override;

private:
    std::set<std::string, std::less<>> keywords;
};
