#include "engine/graphics/Programs.h"

#include <epoxy/gl.h>
#include <string>

#include "engine/base/Log.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/Shader.h"

namespace {

// _CameraPosition.w picks the kind of view: with 1, toCamera() points from the place to the
// camera; with 0 the place drops out and xyz is one direction for the whole picture.
constexpr std::string_view shared = R"(
uniform highp mat4 _ViewProjection;
uniform highp vec4 _CameraPosition;
uniform highp vec4 _TargetSize;
vec3 toCamera(vec3 world) { return normalize(_CameraPosition.xyz - world * _CameraPosition.w); }
)";

// The object's matrix comes as three rows in attributes. normalToWorld() uses cross products of
// these rows, which keeps normals at right angles to surfaces under uneven scaling: with scale (2,
// 1, 1) the normal (1, 1, 0) becomes (1, 2, 0) before it is normalised. A mirroring matrix would
// turn normals inside out, hence the change of sign.
constexpr std::string_view vertexStart = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 tangent;
layout(location = 3) in vec4 color;
layout(location = 4) in vec4 uv01;
layout(location = 5) in vec4 uv23;
layout(location = 6) in vec4 objectRow0;
layout(location = 7) in vec4 objectRow1;
layout(location = 8) in vec4 objectRow2;
#define uv uv01.xy
#define uv1 uv01.zw
#define uv2 uv23.xy
#define uv3 uv23.zw
vec3 toWorld(vec3 p) {
    vec4 local = vec4(p, 1.0);
    return vec3(dot(objectRow0, local), dot(objectRow1, local), dot(objectRow2, local));
}
vec3 directionToWorld(vec3 d) { return vec3(dot(objectRow0.xyz, d), dot(objectRow1.xyz, d), dot(objectRow2.xyz, d)); }
vec3 normalToWorld(vec3 n) {
    vec3 a = cross(objectRow1.xyz, objectRow2.xyz);
    vec3 turned = vec3(dot(a, n), dot(cross(objectRow2.xyz, objectRow0.xyz), n),
                       dot(cross(objectRow0.xyz, objectRow1.xyz), n));
    return normalize(dot(objectRow0.xyz, a) < 0.0 ? -turned : turned);
}
vec3 objectPosition() { return vec3(objectRow0.w, objectRow1.w, objectRow2.w); }
vec4 toClip(vec3 world) { return _ViewProjection * vec4(world, 1.0); }
)";

std::string_view glslType(PropertyKind kind) {
    switch (kind) {
        case PropertyKind::number:
            return "float";
        case PropertyKind::integer:
            return "int";
        case PropertyKind::vector:
        case PropertyKind::color:
        case PropertyKind::light:
            return "vec4";
        case PropertyKind::matrix:
            return "mat4";
        case PropertyKind::texture:
            return "sampler2D";
        case PropertyKind::cube:
            return "samplerCube";
    }
    return "float";
}

void append(std::string& source, const ShaderCode& code) {
    source += "#line " + std::to_string(code.line + 1) + ' ' + std::to_string(code.file) + '\n' + code.text;
}

// "vec3 normal;" becomes "out vec3 normal;" or "in vec3 normal;".
void appendVaryings(std::string& source, const ShaderCode& varyings, std::string_view direction) {
    // Each row gives exactly one row, blank ones too, so that the numbering set by append() still
    // fits. A declaration has to stand in one row, or its second row would get a direction as
    // well.
    std::string text;
    std::size_t start = 0;
    while (start < varyings.text.size()) {
        const std::size_t end = std::min(varyings.text.find('\n', start), varyings.text.size());
        const std::string_view row = std::string_view(varyings.text).substr(start, end - start);
        const std::size_t first = row.find_first_not_of(" \t");
        if (first != std::string_view::npos) {
            const std::string_view declaration = row.substr(first);
            if (declaration.starts_with("flat "))
                (((text += "flat ") += direction) += ' ') += declaration.substr(5);
            else if (declaration.starts_with("//") || declaration.starts_with('#'))
                text += declaration;
            else
                ((text += direction) += ' ') += declaration;
        }
        text += '\n';
        start = end + 1;
    }
    append(source, {text, varyings.file, varyings.line});
}

// The order matters: #version must come first, and defines, properties and varyings before the
// code that uses them. The mask has 64 bits, so a shader may have no more keywords than that; a
// mask of 5 defines keywords 0 and 2.
std::string sourceOf(const Shader& shader, const ShaderPass& pass, std::uint64_t keywords, bool isVertex) {
    std::string source =
        "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp sampler2D;\n"
        "precision highp samplerCube;\n";
    source += isVertex ? "#define VERTEX\n" : "#define FRAGMENT\n";
    for (std::size_t i = 0; i < shader.keywords.size(); ++i)
        if (keywords >> i & 1) source += "#define " + shader.keywords[i] + " 1\n";
    source += shared;
    if (isVertex)
        source += vertexStart;
    else
        source += "layout(location = 0) out vec4 result;\n";

    std::string copies;
    const std::vector<const ShaderProperty*> instanced = instancedProperties(shader);
    // The shader's code uses an instanced property under its plain name. A macro leads that name
    // to the attribute instance0 in the vertex stage and to the flat varying instanced0 in the
    // fragment stage; copies collects the assignments that join the two. Both are vec4, so a
    // number reads x.
    for (std::size_t i = 0; i < instanced.size(); ++i) {
        const std::string number = std::to_string(i), &name = propertyName(instanced[i]->id);
        const std::string part = instanced[i]->kind == PropertyKind::number ? ".x" : "";
        if (isVertex)
            source += "layout(location = " + std::to_string(attribute::instanced + i) + ") in vec4 instance" + number +
                      ";\nflat out vec4 instanced" + number + ";\n#define " + name + " instance" + number + part + "\n";
        else
            source += "flat in vec4 instanced" + number + ";\n#define " + name + " instanced" + number + part + "\n";
        copies += " instanced" + number + " = instance" + number + ";";
    }
    for (const ShaderProperty& property : shader.properties) {
        if (property.instanced) continue;
        ((source += "uniform ") += glslType(property.kind)) += ' ' + propertyName(property.id);
        if (property.arraySize > 0) source += '[' + std::to_string(property.arraySize) + ']';
        source += ";\n";
    }
    appendVaryings(source, pass.varyings, isVertex ? "out" : "in");
    // Renames the shader's own main(), so that the real one added at the end can call it and then
    // fill the instanced varyings.
    if (isVertex) source += "#define main shaderMain\n";
    for (const ShaderCode& code : shader.code) append(source, code);
    append(source, isVertex ? pass.vertex : pass.fragment);
    if (isVertex) source += "\n#undef main\nvoid main() { shaderMain();" + copies + " }\n";
    return source;
}

// The driver writes "file:line(column): error: ...", with our number of the file.
std::string withFileNames(const Shader& shader, const std::string& message) {
    // If files[1] is "water", the row "1:42(7): error" becomes "water:42(7): error". Rows without
    // a known file number and a colon at their start stay as they are.
    std::string result;
    std::size_t start = 0;
    while (start < message.size()) {
        const std::size_t end = std::min(message.find('\n', start), message.size());
        const std::string row = message.substr(start, end - start);
        const std::size_t digits = row.find_first_not_of("0123456789");
        if (digits != std::string::npos && digits > 0 && digits < 4 && row[digits] == ':' &&
            std::stoul(row.substr(0, digits)) < shader.files.size())
            result += shader.files[std::stoul(row.substr(0, digits))] + row.substr(digits);
        else
            result += row;
        result += '\n';
        start = end + 1;
    }
    while (!result.empty() && (result.back() == '\n' || result.back() == '\0')) result.pop_back();
    return result;
}

bool compileStage(const Shader& shader, unsigned program, unsigned stage, const std::string& source) {
    const unsigned object = glCreateShader(stage);
    const char* text = source.c_str();
    glShaderSource(object, 1, &text, nullptr);
    glCompileShader(object);
    int isCompiled = 0, length = 0;
    glGetShaderiv(object, GL_COMPILE_STATUS, &isCompiled);
    if (!isCompiled) {
        glGetShaderiv(object, GL_INFO_LOG_LENGTH, &length);
        std::string message(static_cast<std::size_t>(length), '\0');
        glGetShaderInfoLog(object, length, nullptr, message.data());
        logError("The shader " + shader.name + " doesn't compile:\n" + withFileNames(shader, message));
    }
    glAttachShader(program, object);
    glDeleteShader(object);  // goes with the program
    return isCompiled;
}

bool build(const Shader& shader, const ShaderPass& pass, std::uint64_t keywords, Program& program) {
    program.object.create(GpuKind::program);
    const unsigned name = program.object.name();
    if (!compileStage(shader, name, GL_VERTEX_SHADER, sourceOf(shader, pass, keywords, true)) ||
        !compileStage(shader, name, GL_FRAGMENT_SHADER, sourceOf(shader, pass, keywords, false)))
        return false;
    glLinkProgram(name);
    int isLinked = 0, count = 0;
    glGetProgramiv(name, GL_LINK_STATUS, &isLinked);
    if (!isLinked) {
        char message[2000] = "";
        glGetProgramInfoLog(name, sizeof message, nullptr, message);
        logError("The shader " + shader.name + " doesn't link: " + withFileNames(shader, message));
        return false;
    }
    // glUniform1i below writes to the program in use, so this has to come first.
    glUseProgram(name);
    glGetProgramiv(name, GL_ACTIVE_UNIFORMS, &count);
    int units = 0;
    for (int i = 0; i < count; ++i) {
        char uniformName[256];
        Uniform uniform;
        glGetActiveUniform(name, static_cast<unsigned>(i), sizeof uniformName, nullptr, &uniform.size, &uniform.type,
                           uniformName);
        uniform.location = glGetUniformLocation(name, uniformName);
        std::string_view plainName = uniformName;
        // Arrays are reported as "name[0]", while the property goes by the bare name.
        plainName = plainName.substr(0, plainName.find('['));
        uniform.id = propertyId(plainName);
        uniform.property = shader.property(uniform.id);
        if (uniform.type == GL_SAMPLER_2D || uniform.type == GL_SAMPLER_CUBE) {
            uniform.unit = units++;
            glUniform1i(uniform.location, uniform.unit);
        }
        program.uniforms.push_back(std::move(uniform));
    }
    return true;
}

}  // namespace

// The index in this list is the number in instance0, instance1 and so on, and the offset from
// attribute::instanced, so the vertex data must follow the same order. The pointers lead into
// shader.properties and last only while that list is unchanged.
std::vector<const ShaderProperty*> instancedProperties(const Shader& shader) {
    std::vector<const ShaderProperty*> found;
    for (const ShaderProperty& property : shader.properties)
        if (property.instanced && found.size() < attribute::mostInstanced) found.push_back(&property);
    return found;
}

// pass must be a valid index into shader.passes. The reference survives the adding of other
// programs, since a std::map doesn't move its entries.
Program& programOf(const Shader& shader, int pass, std::uint64_t keywords) {
    if (!shader.programs) shader.programs = std::make_shared<Shader::Programs>();
    Program& program = shader.programs->all[{pass, keywords}];
    if (program.object.isValid()) return program;
    // The entry may hold an object that is no longer valid; without the reset, build() would add
    // its uniforms to the old ones.
    program = {};
    if (build(shader, shader.passes[static_cast<std::size_t>(pass)], keywords, program)) return program;
    program = {};
    Shader standIn = *standInShader();  // not shared: each program belongs to one shader
    standIn.name = "Stand-in for " + shader.name;
    if (!build(standIn, standIn.passes[0], 0, program)) logError("Nothing can be drawn: even the stand-in fails");
    // These pointers were looked up in standIn, which ends with this function. The result stays in
    // the map under the failed key, so the broken shader isn't compiled and logged again at each
    // draw.
    for (Uniform& uniform : program.uniforms) uniform.property = nullptr;
    return program;
}
