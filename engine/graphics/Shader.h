// A shader as its text file describes it: properties with defaults, keywords, tags, queue and passes with their GLSL.
// content/shaders/README.md explains the notation.
#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Exception.h"
#include "engine/graphics/PropertyValue.h"

class ShaderError : public Exception {
public:
    ShaderError(const std::string& file, int line, const std::string& what)
        : Exception(file + ":" + std::to_string(line) + ": " + what) {}
};

enum class PropertyKind { number, integer, vector, color, light, matrix, texture, cube };

struct ShaderProperty {
    PropertyId id = 0;
    PropertyKind kind = PropertyKind::number;
    int arraySize = 0;       // 0 for a single value
    bool instanced = false;  // may differ between objects that are drawn in one call
    PropertyValue fallback;
};

// A fixed setting, or the name of a whole-number property that holds it.
struct PassSetting {
    int value = 0;
    PropertyId property = -1;
};

enum class CullMode { off, front, back };
enum class BlendMode { off, alpha, premultiplied, add, multiply };
enum class DepthTest { always, less, lessOrEqual, equal, greater };

// GLSL with the place that it came from.
struct ShaderCode {
    std::string text;
    int file = 0;  // index in Shader::files
    int line = 0;
};

struct ShaderPass {
    std::string name;
    PassSetting cull{static_cast<int>(CullMode::back)};
    PassSetting depthWrite{1};
    BlendMode blend = BlendMode::off;
    DepthTest depthTest = DepthTest::lessOrEqual;
    float depthOffset = 0;  // negative moves towards the camera: for what lies flat on something
    ShaderCode varyings, vertex, fragment;
};

class Shader {
public:
    // Throws a ShaderError. `folder` is where the parts are that the shader uses.
    static std::shared_ptr<Shader> parse(std::string_view text, const std::string& file, const std::string& folder);

    std::string name;
    std::vector<std::string> files;
    std::vector<ShaderProperty> properties;
    std::vector<std::string> keywords;  // at most 64
    std::map<std::string, std::string> tags;
    int queue = 2000;
    std::vector<ShaderPass> passes;
    std::vector<ShaderCode> code;  // for both stages of all passes

    const ShaderProperty* property(PropertyId id) const;

    // What the driver made of it; only the drawing code knows more.
    struct Programs;
    mutable std::shared_ptr<Programs> programs;
};

// None for a name that no file in the shader folder has. A file with a fault is logged, and a stand-in that nobody
// overlooks comes in its place.
std::shared_ptr<Shader> findShader(std::string_view name);
std::vector<std::string> shaderNames();
std::shared_ptr<Shader> standInShader();
// "content/shaders" unless set; forgets the shaders that were loaded.
void setShaderFolder(const std::string& folder);
