// Shaders as the driver runs them: one program for each pass and set of keywords, made when first drawn. Only the
// drawing code needs this.
#pragma once
#include <map>
#include <utility>
#include <vector>

#include "engine/graphics/GpuObject.h"
#include "engine/graphics/Shader.h"

struct Uniform {
    int location = 0;
    unsigned type = 0;
    int size = 1;
    PropertyId id = 0;
    const ShaderProperty* property = nullptr;
    int unit = -1;            // for textures
    std::vector<float> sent;  // what the driver has, to spare calls
};

struct Program {
    GpuObject object;
    std::vector<Uniform> uniforms;
};

struct Shader::Programs {
    std::map<std::pair<int, std::uint64_t>, Program> all;
};

// Bit n stands for the shader's keyword n. A program that doesn't compile is logged, and the stand-in's is used for it.
Program& programOf(const Shader& shader, int pass, std::uint64_t keywords);

// The properties that come as vertex data, in their order there.
std::vector<const ShaderProperty*> instancedProperties(const Shader& shader);
