/*
 * Finds the values that shaders need for a batch and hands them to OpenGL, leaving out many calls
 * that would change nothing. Values of the view come first for uniforms, then those of the item,
 * its material, its surroundings and the globals, and last the default of the shader. `use`
 * selects the program before it sends uniforms, because these go to the program in use. `lookOf`
 * finds its values through the same functions, so its hash follows what would be sent. Pass state
 * is remembered in each `DrawState`, uniforms in each program; changing either behind their back
 * would make these records wrong.
 */
#include "engine/graphics/DrawState.h"

#include <array>
#include <epoxy/gl.h>

#include "engine/base/Hash.h"
#include "engine/graphics/Programs.h"
#include "engine/graphics/Shader.h"

namespace {

using Entry = DrawList::Entry;

// The first set that has the property wins, so a block for one part overrides the block of the
// whole object, and both override the material. The result points into that set and holds until
// the set changes. It is null when no set has the value and the shader doesn't declare it.
const PropertyValue* lookUp(const Entry& entry, PropertyId id, const ShaderProperty* property) {
    const DrawItem& item = *entry.item;
    for (const PropertySet* set : {item.partBlock, item.block, static_cast<const PropertySet*>(entry.material),
                                   item.surroundings, static_cast<const PropertySet*>(&globalProperties())})
        if (const PropertyValue* value = set ? set->findOwn(id) : nullptr) return value;
    return property ? &property->fallback : nullptr;
}

// Single numbers go into x. Colours are converted to linear just for properties of the kind
// `light`; without a property they pass unchanged. Lists, matrices and textures give an empty
// vector.
Vec4 toVec4(const PropertyValue* value, const ShaderProperty* property) {
    if (!value) return {};
    if (const Vec4* vector = std::get_if<Vec4>(value)) return *vector;
    if (const float* number = std::get_if<float>(value)) return {*number, 0, 0, 0};
    if (const int* number = std::get_if<int>(value)) return {static_cast<float>(*number), 0, 0, 0};
    if (const Color* color = std::get_if<Color>(value)) {
        const Color sent = property && property->kind == PropertyKind::light ? gammaToLinear(*color) : *color;
        return {sent.r, sent.g, sent.b, sent.a};
    }
    return {};
}

// A negative property means that the shader fixes the setting itself. Otherwise the value is
// looked up like any other and cut to a whole number, so a material can choose its culling with a
// float of 2.0.
int settingOf(const PassSetting& setting, const Entry& entry) {
    if (setting.property < 0) return setting.value;
    const PropertyValue* value = lookUp(entry, setting.property, entry.shader->property(setting.property));
    return static_cast<int>(toVec4(value, nullptr).x);
}

const PropertyValue* valueFor(const Uniform& uniform, const Entry& entry, const PropertySet& viewValues) {
    const PropertyValue* const value = viewValues.findOwn(uniform.id);
    return value ? value : lookUp(entry, uniform.id, uniform.property);
}

// None for a cube that isn't there.
Texture* textureFor(const Uniform& uniform, const PropertyValue* value) {
    // A texture of the wrong shape counts as missing, because a sampler can't read a cube as a
    // flat picture or the reverse. A flat sampler then falls back to the shader's default and
    // after that to plain white.
    const auto* texture = value ? std::get_if<std::shared_ptr<Texture>>(value) : nullptr;
    const bool wantsCube = uniform.type == GL_SAMPLER_CUBE;
    if (texture && *texture && (*texture)->isCube() == wantsCube) return texture->get();
    if (wantsCube) return nullptr;
    const auto* fallback =
        uniform.property ? std::get_if<std::shared_ptr<Texture>>(&uniform.property->fallback) : nullptr;
    return fallback && *fallback ? fallback->get() : Texture::plain("white").get();
}

void sendTexture(const Uniform& uniform, Texture* texture) {
    // The unit must be made active first, since binding acts on the active one. A missing cube
    // binds 0, so the unit doesn't keep the texture of an earlier object.
    glActiveTexture(GL_TEXTURE0 + static_cast<unsigned>(uniform.unit));
    glBindTexture(uniform.type == GL_SAMPLER_CUBE ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D,
                  texture ? texture->prepare() : 0);
}

// A missing value adds nothing. Single values add four floats whatever the uniform's type, and
// `sendValues` cuts them to size: 0.5 becomes 0.5, 0, 0, 0, of which a float uniform keeps the
// first.
void appendFloats(std::vector<float>& out, const PropertyValue* value, const Uniform& uniform) {
    if (!value) return;
    const auto append = [&out](std::span<const float> numbers) {
        out.insert(out.end(), numbers.begin(), numbers.end());
    };
    if (const auto* numbers = std::get_if<std::vector<float>>(value)) {
        append(*numbers);
    } else if (const auto* vectors = std::get_if<std::vector<Vec4>>(value)) {
        for (const Vec4 v : *vectors) append(std::array{v.x, v.y, v.z, v.w});
    } else if (const auto* matrices = std::get_if<std::vector<Matrix4>>(value)) {
        for (const Matrix4& matrix : *matrices) append({matrix.data(), 16});
    } else if (const Matrix4* matrix = std::get_if<Matrix4>(value)) {
        append({matrix->data(), 16});
    } else {
        const Vec4 v = toVec4(value, uniform.property);
        append(std::array{v.x, v.y, v.z, v.w});
    }
}

void sendValues(Program& program, const Entry& entry, const PropertySet& viewValues) {
    // Kept between calls to save allocations, which ties this function to one thread.
    static std::vector<float> values;
    for (Uniform& uniform : program.uniforms) {
        const PropertyValue* const value = valueFor(uniform, entry, viewValues);
        if (uniform.unit >= 0) {
            // Textures are bound each time, because the units are shared by all programs and
            // another one may have used them since.
            sendTexture(uniform, textureFor(uniform, value));
            continue;
        }
        values.clear();
        appendFloats(values, value, uniform);
        // Floats for one element; an array of 4 `vec3` is therefore resized to 12.
        const std::size_t floats = uniform.type == GL_FLOAT_MAT4   ? 16
                                   : uniform.type == GL_FLOAT_VEC4 ? 4
                                   : uniform.type == GL_FLOAT_VEC3 ? 3
                                   : uniform.type == GL_FLOAT_VEC2 ? 2
                                                                   : 1;
        // Shorter arrays end in zeros instead of what an earlier object left there.
        values.resize(floats * static_cast<std::size_t>(uniform.size));
        // OpenGL keeps uniforms with their program even while another one is in use, so the
        // comparison holds across batches and frames.
        if (values == uniform.sent) continue;
        uniform.sent = values;
        switch (uniform.type) {
            case GL_FLOAT_MAT4:
                glUniformMatrix4fv(uniform.location, uniform.size, GL_FALSE, values.data());
                break;
            case GL_FLOAT_VEC4:
                glUniform4fv(uniform.location, uniform.size, values.data());
                break;
            case GL_FLOAT_VEC3:
                glUniform3fv(uniform.location, uniform.size, values.data());
                break;
            case GL_FLOAT_VEC2:
                glUniform2fv(uniform.location, uniform.size, values.data());
                break;
            case GL_FLOAT:
                glUniform1fv(uniform.location, uniform.size, values.data());
                break;
            default:
                // Whole numbers and booleans travel as floats up to here; just the first one is
                // sent.
                glUniform1i(uniform.location, static_cast<int>(values[0]));
                break;
        }
    }
}

// An empty optional differs from every value, so the first request always counts as a change.
template<class T>
bool changes(std::optional<T>& known, T wanted) {
    if (known == wanted) return false;
    known = wanted;
    return true;
}

void toggle(unsigned what, bool on) { on ? glEnable(what) : glDisable(what); }

}  // namespace

// Writes the matrix by rows, although it is stored by columns, and leaves out the last row, which
// is 0, 0, 0, 1 for a placed object. A position of 5, 6, 7 ends up as the last float of each row.
// `bindInstances` relies on this layout.
void addInstance(std::vector<float>& values, const Entry& entry) {
    const Vec4* columns = entry.item->world.columns;
    const float rows[] = {columns[0].x, columns[1].x, columns[2].x, columns[3].x, columns[0].y, columns[1].y,
                          columns[2].y, columns[3].y, columns[0].z, columns[1].z, columns[2].z, columns[3].z};
    values.insert(values.end(), std::begin(rows), std::end(rows));
    // The order of this list decides which attribute gets which value, so it must stay the same
    // for all objects of a batch.
    for (const ShaderProperty* property : instancedProperties(*entry.shader)) {
        const Vec4 value = toVec4(lookUp(entry, property->id, property), property);
        values.insert(values.end(), {value.x, value.y, value.z, value.w});
    }
}

// Bit i stands for the shader's keyword i, switched on by the material or globally: the first and
// third together give 1 + 4 = 5. The 64 bits limit a shader to 64 keywords.
std::uint64_t keywordsOf(const Entry& entry) {
    std::uint64_t keywords = 0;
    for (std::size_t i = 0; i < entry.shader->keywords.size(); ++i)
        if (entry.material->isKeywordOn(entry.shader->keywords[i]) || isGlobalKeywordOn(entry.shader->keywords[i]))
            keywords |= std::uint64_t{1} << i;
    return keywords;
}

// Equal input gives an equal hash, so a caller can tell whether a batch would look as before. The
// camera counts through `viewValues` as far as the shader reads them. The vertices don't count;
// `DrawnPart` carries the mesh version for that.
std::size_t lookOf(const Entry& entry, std::span<const float> instances, const PropertySet& viewValues) {
    Hash hash;
    hash.add(instances);
    hash.add(static_cast<std::size_t>(entry.item->part));
    const std::uint64_t keywords = keywordsOf(entry);
    std::vector<float> values;
    for (int pass = 0; pass < static_cast<int>(entry.shader->passes.size()); ++pass) {
        if (entry.item->pass >= 0 && entry.item->pass != pass) continue;
        const Program& program = programOf(*entry.shader, pass, keywords);
        const ShaderPass& settings = entry.shader->passes[static_cast<std::size_t>(pass)];
        hash.add(program.object.name());
        // Doubling the cull mode leaves the lowest bit for depth writing: mode 2 with writing on
        // gives 5.
        hash.add(static_cast<std::size_t>(settingOf(settings.cull, entry) * 2 + settingOf(settings.depthWrite, entry)));
        values.clear();
        for (const Uniform& uniform : program.uniforms) {
            const PropertyValue* const value = valueFor(uniform, entry, viewValues);
            // Numbers are gathered for the whole pass and hashed together, while textures enter by
            // their version, so a redrawn texture changes the look too.
            if (uniform.unit < 0)
                appendFloats(values, value, uniform);
            else if (const Texture* const texture = textureFor(uniform, value))
                hash.add(texture->version());
        }
        hash.add(values);
    }
    return hash.value;
}

void DrawState::use(Program& wanted, const ShaderPass& pass, const Entry& entry, const PropertySet& viewValues,
                    bool invertCulling) {
    useProgram(wanted.object.name());
    usePass(pass, entry, invertCulling);
    sendValues(wanted, entry, viewValues);
}

void DrawState::useProgram(unsigned name) {
    if (!changes(program, name)) return;
    glUseProgram(name);
    ++programChanges;
}

void DrawState::usePass(const ShaderPass& pass, const Entry& entry, bool invertCulling) {
    const int cullMode = settingOf(pass.cull, entry);
    // With culling off, the face set below has no effect, and the next change of mode sets it
    // anew.
    if (changes(cull, cullMode)) {
        toggle(GL_CULL_FACE, cullMode != static_cast<int>(CullMode::off));
        glCullFace(cullMode == static_cast<int>(CullMode::front) ? GL_FRONT : GL_BACK);
    }
    // Clockwise triangles face forward by default. A mirrored object or an inverted view each
    // turns that round, and both together cancel out.
    const bool isClockwise = entry.mirrored == invertCulling;
    if (changes(clockwise, isClockwise)) glFrontFace(isClockwise ? GL_CW : GL_CCW);
    // Reduced to 0 or 1, so that different non-zero settings don't count as changes.
    const int depthWrite = settingOf(pass.depthWrite, entry) != 0;
    if (changes(write, depthWrite)) glDepthMask(static_cast<GLboolean>(depthWrite));
    if (changes(test, static_cast<int>(pass.depthTest))) {
        // Indexed by the value of `depthTest`, so the order must match that of its enumeration.
        constexpr unsigned functions[] = {GL_ALWAYS, GL_LESS, GL_LEQUAL, GL_EQUAL, GL_GREATER};
        // The test stays on even for `GL_ALWAYS`, because OpenGL writes no depth while it is
        // disabled.
        glEnable(GL_DEPTH_TEST);
        glDepthFunc(functions[static_cast<int>(pass.depthTest)]);
    }
    if (changes(offset, pass.depthOffset)) {
        toggle(GL_POLYGON_OFFSET_FILL, pass.depthOffset != 0);
        glPolygonOffset(pass.depthOffset, pass.depthOffset);
    }
    if (changes(blend, static_cast<int>(pass.blend))) {
        toggle(GL_BLEND, pass.blend != BlendMode::off);
        switch (pass.blend) {
            case BlendMode::off:
                break;
            case BlendMode::alpha:
                // Alpha has its own factors so that coverage adds up: 0.5 over 0.5 gives 0.5 + 0.5
                // * 0.5 = 0.75, where the colour factors would give 0.5.
                glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
                break;
            case BlendMode::premultiplied:
                // The colour already contains its alpha, so it is added in full.
                glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
                break;
            case BlendMode::add:
                // Light is added to the colour, while the target keeps its own alpha.
                glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
                break;
            case BlendMode::multiply:
                // The result is the drawn colour times what is there: 0.5 over 0.8 gives 0.4.
                // Alpha stays as it was.
                glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
                break;
        }
    }
}
