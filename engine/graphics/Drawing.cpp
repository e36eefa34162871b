#include "engine/graphics/Drawing.h"

#include <algorithm>
#include <array>
#include <epoxy/gl.h>
#include <map>
#include <tuple>
#include <utility>

#include "engine/graphics/Passes.h"
#include "engine/graphics/Programs.h"
#include "engine/graphics/Shader.h"
#include "engine/graphics/StillPicture.h"
#include "engine/math/Plane.h"

namespace {

constexpr int firstTransparentQueue = 2500;

DrawStatistics statistics;

const Material& standInMaterial() {
    static const Material instance(standInShader(), "Stand-in");
    return instance;
}

struct Entry {
    const DrawItem* item;
    const Material* material;
    const Shader* shader;
    float depth = 0;  // along the view
    bool mirrored = false;
    int group = 0;
};

// What may be drawn in one call, unless the blocks differ.
auto groupKey(const Entry& entry) {
    const DrawItem& item = *entry.item;
    return std::tuple(entry.material, item.mesh, item.part, item.pass, entry.mirrored, item.surroundings);
}

std::vector<Entry> visibleEntries(const DrawView& view, std::span<const DrawItem> items) {
    const FrustumPlanes planes = frustumPlanes(view.projection * view.view);
    std::vector<Entry> entries;
    entries.reserve(items.size());
    for (const DrawItem& item : items) {
        const bool isEmpty = !item.mesh || item.part < 0 || item.part >= static_cast<int>(item.mesh->parts.size()) ||
                             item.mesh->parts[static_cast<std::size_t>(item.part)].empty();
        const bool isInLayer = item.layer < 0 || item.layer > 31 || (view.cullingMask >> item.layer & 1);
        if (isEmpty || !isInLayer || (item.bounds.extents != Vec3() && !overlaps(planes, item.bounds))) {
            ++statistics.culled;
            continue;
        }
        const Material& material = item.material && item.material->shader ? *item.material : standInMaterial();
        const Vec3 center = item.bounds.extents != Vec3() ? item.bounds.center : item.world.transformPoint({});
        entries.push_back({&item, &material, material.shader.get(), -view.view.transformPoint(center).z,
                           determinant(item.world) < 0, 0});
    }
    return entries;
}

// Solid things: near groups first, so that what they hide costs nothing, with equal things side by side. Transparent
// ones: strictly from back to front.
void sortEntries(std::vector<Entry>& entries) {
    std::map<decltype(groupKey(entries[0])), int> groups;
    std::vector<float> nearest;
    for (Entry& entry : entries) {
        const auto [known, isNew] = groups.try_emplace(groupKey(entry), static_cast<int>(groups.size()));
        entry.group = known->second;
        if (isNew)
            nearest.push_back(entry.depth);
        else
            nearest[static_cast<std::size_t>(entry.group)] =
                std::min(nearest[static_cast<std::size_t>(entry.group)], entry.depth);
    }
    std::ranges::sort(entries, [&](const Entry& a, const Entry& b) {
        const int queueA = a.material->renderQueue, queueB = b.material->renderQueue;
        if (queueA != queueB) return queueA < queueB;
        if (queueA >= firstTransparentQueue) {
            if (a.item->order != b.item->order) return a.item->order < b.item->order;
            if (a.depth != b.depth) return a.depth > b.depth;
            return a.item < b.item;
        }
        const float nearA = nearest[static_cast<std::size_t>(a.group)],
                    nearB = nearest[static_cast<std::size_t>(b.group)];
        if (nearA != nearB) return nearA < nearB;
        if (a.group != b.group) return a.group < b.group;
        if (a.depth != b.depth) return a.depth < b.depth;
        return a.item < b.item;
    });
}

bool isInstanced(const Shader& shader, PropertyId id) {
    const ShaderProperty* property = shader.property(id);
    return property && property->instanced;
}

// Equal in all values that can't differ within one call.
bool sameForAll(const Shader& shader, const PropertySet* a, const PropertySet* b) {
    static const std::vector<PropertySet::Entry> none;
    if (a == b) return true;
    const std::vector<PropertySet::Entry>&left = a ? a->all() : none, &right = b ? b->all() : none;
    std::size_t i = 0, j = 0;
    while (true) {
        while (i < left.size() && isInstanced(shader, left[i].id)) ++i;
        while (j < right.size() && isInstanced(shader, right[j].id)) ++j;
        if (i == left.size() || j == right.size()) return i == left.size() && j == right.size();
        if (!(left[i++] == right[j++])) return false;
    }
}

struct Batch {
    const Entry* first;
    int count = 0;
    std::size_t offset = 0;  // of its data, in bytes
};

class InstanceData {
public:
    void add(const Entry& entry, const std::vector<const ShaderProperty*>& instanced);
    std::vector<float> values;
};

const PropertyValue* lookUp(const Entry& entry, PropertyId id, const ShaderProperty* property) {
    const DrawItem& item = *entry.item;
    for (const PropertySet* set : {item.partBlock, item.block, static_cast<const PropertySet*>(entry.material),
                                   item.surroundings, static_cast<const PropertySet*>(&globalProperties())})
        if (const PropertyValue* value = set ? set->findOwn(id) : nullptr) return value;
    return property ? &property->fallback : nullptr;
}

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

void InstanceData::add(const Entry& entry, const std::vector<const ShaderProperty*>& instanced) {
    const Vec4* columns = entry.item->world.columns;
    const float rows[] = {columns[0].x, columns[1].x, columns[2].x, columns[3].x, columns[0].y, columns[1].y,
                          columns[2].y, columns[3].y, columns[0].z, columns[1].z, columns[2].z, columns[3].z};
    values.insert(values.end(), std::begin(rows), std::end(rows));
    for (const ShaderProperty* property : instanced) {
        const Vec4 value = toVec4(lookUp(entry, property->id, property), property);
        values.insert(values.end(), {value.x, value.y, value.z, value.w});
    }
}

int settingOf(const PassSetting& setting, const Entry& entry) {
    if (setting.property < 0) return setting.value;
    const PropertyValue* value = lookUp(entry, setting.property, entry.shader->property(setting.property));
    return static_cast<int>(toVec4(value, nullptr).x);
}

// Remembers what the driver was told, so that equal settings cost no call.
class Driver {
public:
    void usePass(const ShaderPass& pass, const Entry& entry, bool invertCulling);
    void useProgram(unsigned name);
    void sendValues(Program& program, const Entry& entry, const PropertySet& viewValues);

private:
    template<class T>
    static bool changes(std::optional<T>& known, T wanted) {
        if (known == wanted) return false;
        known = wanted;
        return true;
    }
    static void toggle(unsigned what, bool on) { on ? glEnable(what) : glDisable(what); }

    std::optional<unsigned> program;
    std::optional<int> cull, test, write, blend;
    std::optional<bool> clockwise;
    std::optional<float> offset;
};

void Driver::useProgram(unsigned name) {
    if (!changes(program, name)) return;
    glUseProgram(name);
    ++statistics.programChanges;
}

void Driver::usePass(const ShaderPass& pass, const Entry& entry, bool invertCulling) {
    const int cullMode = settingOf(pass.cull, entry);
    if (changes(cull, cullMode)) {
        toggle(GL_CULL_FACE, cullMode != static_cast<int>(CullMode::off));
        glCullFace(cullMode == static_cast<int>(CullMode::front) ? GL_FRONT : GL_BACK);
    }
    const bool isClockwise = entry.mirrored == invertCulling;
    if (changes(clockwise, isClockwise)) glFrontFace(isClockwise ? GL_CW : GL_CCW);
    const int depthWrite = settingOf(pass.depthWrite, entry) != 0;
    if (changes(write, depthWrite)) glDepthMask(static_cast<GLboolean>(depthWrite));
    if (changes(test, static_cast<int>(pass.depthTest))) {
        constexpr unsigned functions[] = {GL_ALWAYS, GL_LESS, GL_LEQUAL, GL_EQUAL, GL_GREATER};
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
                glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
                break;
            case BlendMode::premultiplied:
                glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
                break;
            case BlendMode::add:
                glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
                break;
            case BlendMode::multiply:
                glBlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE);
                break;
        }
    }
}

const PropertyValue* valueFor(const Uniform& uniform, const Entry& entry, const PropertySet& viewValues) {
    const PropertyValue* const value = viewValues.findOwn(uniform.id);
    return value ? value : lookUp(entry, uniform.id, uniform.property);
}

// None for a cube that isn't there.
Texture* textureFor(const Uniform& uniform, const PropertyValue* value) {
    const auto* texture = value ? std::get_if<std::shared_ptr<Texture>>(value) : nullptr;
    const bool wantsCube = uniform.type == GL_SAMPLER_CUBE;
    if (texture && *texture && (*texture)->isCube() == wantsCube) return texture->get();
    if (wantsCube) return nullptr;
    const auto* fallback =
        uniform.property ? std::get_if<std::shared_ptr<Texture>>(&uniform.property->fallback) : nullptr;
    return fallback && *fallback ? fallback->get() : Texture::plain("white").get();
}

void sendTexture(const Uniform& uniform, Texture* texture) {
    glActiveTexture(GL_TEXTURE0 + static_cast<unsigned>(uniform.unit));
    glBindTexture(uniform.type == GL_SAMPLER_CUBE ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D,
                  texture ? texture->prepare() : 0);
}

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

void Driver::sendValues(Program& currentProgram, const Entry& entry, const PropertySet& viewValues) {
    static std::vector<float> values;
    for (Uniform& uniform : currentProgram.uniforms) {
        const PropertyValue* const value = valueFor(uniform, entry, viewValues);
        if (uniform.unit >= 0) {
            sendTexture(uniform, textureFor(uniform, value));
            continue;
        }
        values.clear();
        appendFloats(values, value, uniform);
        const std::size_t floats = uniform.type == GL_FLOAT_MAT4   ? 16
                                   : uniform.type == GL_FLOAT_VEC4 ? 4
                                   : uniform.type == GL_FLOAT_VEC3 ? 3
                                   : uniform.type == GL_FLOAT_VEC2 ? 2
                                                                   : 1;
        // Shorter arrays end in zeros instead of what an earlier object left there.
        values.resize(floats * static_cast<std::size_t>(uniform.size));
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
                glUniform1i(uniform.location, static_cast<int>(values[0]));
                break;
        }
    }
}

std::uint64_t keywordsOf(const Entry& entry) {
    std::uint64_t keywords = 0;
    for (std::size_t i = 0; i < entry.shader->keywords.size(); ++i)
        if (entry.material->isKeywordOn(entry.shader->keywords[i]) || isGlobalKeywordOn(entry.shader->keywords[i]))
            keywords |= std::uint64_t{1} << i;
    return keywords;
}

std::vector<Batch> makeBatches(const std::vector<Entry>& entries, InstanceData& data) {
    std::vector<Batch> batches;
    for (const Entry& entry : entries) {
        const Entry* first = batches.empty() ? nullptr : batches.back().first;
        // Passes of transparent things can't be torn apart.
        const bool mayJoin = entry.material->renderQueue < firstTransparentQueue || entry.shader->passes.size() == 1;
        const bool joins = first && mayJoin && first->group == entry.group &&
                           sameForAll(*entry.shader, first->item->block, entry.item->block) &&
                           sameForAll(*entry.shader, first->item->partBlock, entry.item->partBlock);
        if (!joins) batches.push_back({&entry, 0, data.values.size() * sizeof(float)});
        ++batches.back().count;
        data.add(entry, instancedProperties(*entry.shader));
    }
    return batches;
}

void bindInstances(const Batch& batch) {
    const std::size_t instanced = instancedProperties(*batch.first->shader).size();
    const auto stride = static_cast<GLsizei>((3 + instanced) * sizeof(Vec4));
    for (std::size_t i = 0; i < 3 + attribute::mostInstanced; ++i) {
        const auto place = static_cast<unsigned>(attribute::objectRow + i);
        if (i >= 3 + instanced) {
            glDisableVertexAttribArray(place);
            continue;
        }
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, 4, GL_FLOAT, GL_FALSE, stride,
                              reinterpret_cast<const void*>(batch.offset + i * sizeof(Vec4)));
        glVertexAttribDivisor(place, 1);
    }
}

unsigned instanceBuffer() {
    static GpuObject buffer;
    if (!buffer.isValid()) buffer.create(GpuKind::buffer);
    return buffer.name();
}

RenderTarget& targetOf(const DrawView& view) {
    return view.target ? *view.target : activeTarget() ? *activeTarget() : screenTarget();
}

bool coversTarget(const DrawView& view) { return view.clear >= ClearMode::color && !view.viewport; }

// For things with depth in front of an interface.
void spreadOverSamples(RenderTarget& target) {
    const auto picture = temporaryTarget({.width = target.width(), .height = target.height()});
    picture->takePicture(target);
    target.bindForDrawing();
    blit(*picture, &target);
    releaseTemporary(picture);
}

// Binds the target, limits drawing to the viewport and clears that part.
void beginView(const DrawView& view, RenderTarget& target, bool isFlat) {
    if (isFlat && view.face == 0 && view.mip == 0) {
        target.bindPicture();
    } else {
        if (target.isAheadOfSamples() && !coversTarget(view)) spreadOverSamples(target);
        target.bindForDrawing(view.face, view.mip);
    }
    if (view.viewport) {
        const auto pixels = [](float share, int size) {
            return static_cast<int>(share * static_cast<float>(size) + 0.5f);
        };
        const int x = pixels(view.viewport->x, target.width()), y = pixels(view.viewport->y, target.height());
        const int width = pixels(view.viewport->max().x, target.width()) - x;
        const int height = pixels(view.viewport->max().y, target.height()) - y;
        glViewport(x, y, std::max(0, width), std::max(0, height));
        glScissor(x, y, std::max(0, width), std::max(0, height));
        glEnable(GL_SCISSOR_TEST);
    } else {
        glDisable(GL_SCISSOR_TEST);
    }
    if (view.clear == ClearMode::nothing) return;
    glDepthMask(GL_TRUE);
    glClearColor(view.background.r, view.background.g, view.background.b, view.background.a);
    glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (view.clear == ClearMode::depth ? 0u : GL_COLOR_BUFFER_BIT));
}

PropertySet valuesOf(const DrawView& view, const RenderTarget& target) {
    static const PropertyId viewProjection = propertyId("_ViewProjection"),
                            cameraPosition = propertyId("_CameraPosition"), targetSize = propertyId("_TargetSize");
    const Matrix4 world = inverse(view.view);
    const bool isOrthographic = view.projection.columns[3].w != 0;
    PropertySet values;
    values.setMatrix(viewProjection, view.projection * view.view);
    // The w tells points (1) from directions (0).
    const Vec4 toViewer = isOrthographic ? world.columns[2] : world.columns[3];
    values.setVector(cameraPosition, {toViewer.x, toViewer.y, toViewer.z, isOrthographic ? 0.0f : 1.0f});
    const auto width = static_cast<float>(target.width()), height = static_cast<float>(target.height());
    values.setVector(targetSize, {width, height, 1 / width, 1 / height});
    return values;
}

void drawBatch(const Batch& batch, const DrawView& view, const PropertySet& viewValues, Driver& driver) {
    const Entry& entry = *batch.first;
    const DrawItem& item = *entry.item;
    item.mesh->bind();
    glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer());
    bindInstances(batch);
    const std::uint64_t keywords = keywordsOf(entry);
    const Mesh::PartOnGpu part = item.mesh->partOnGpu(item.part);
    for (int pass = 0; pass < static_cast<int>(entry.shader->passes.size()); ++pass) {
        if (item.pass >= 0 && item.pass != pass) continue;
        Program& program = programOf(*entry.shader, pass, keywords);
        driver.useProgram(program.object.name());
        driver.usePass(entry.shader->passes[static_cast<std::size_t>(pass)], entry, view.invertCulling);
        driver.sendValues(program, entry, viewValues);
        glDrawElementsInstanced(GL_TRIANGLES, part.count,
                                item.mesh->hasShortIndices() ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                                reinterpret_cast<const void*>(part.offset), batch.count);
    }
}

void count(const Batch& batch) {
    const DrawItem& item = *batch.first->item;
    const int passes = item.pass >= 0 ? 1 : static_cast<int>(batch.first->shader->passes.size());
    statistics.drawCalls += passes;
    statistics.items += batch.count;
    statistics.triangles +=
        passes * batch.count * static_cast<int>(item.mesh->parts[static_cast<std::size_t>(item.part)].size() / 3);
}

// What a view sees of a list, in the order and the calls in which it is drawn.
struct Drawing {
    Drawing(const DrawView& view, std::span<const DrawItem> items) : entries(visibleEntries(view, items)) {
        sortEntries(entries);
        batches = makeBatches(entries, data);
        addToFingerprint(std::as_bytes(std::span(data.values)));
        addToFingerprint(std::as_bytes(std::span(view.view.data(), 16)));
        addToFingerprint(std::as_bytes(std::span(view.projection.data(), 16)));
    }
    bool isFlat() const {
        return std::ranges::all_of(entries, [](const Entry& entry) { return entry.item->isFlat; });
    }
    void drawInto(RenderTarget& target, const DrawView& view) const;
    std::size_t look(const RenderTarget& target, const DrawView& view) const;

    std::vector<Entry> entries;
    InstanceData data;
    std::vector<Batch> batches;
};

void Drawing::drawInto(RenderTarget& target, const DrawView& view) const {
    target.create();
    for (const Batch& batch : batches) count(batch);
    if (!canDraw()) return;
    collectGpuObjects();
    beginView(view, target, isFlat());
    if (batches.empty()) return;
    glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer());
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(data.values.size() * sizeof(float)), data.values.data(),
                 GL_STREAM_DRAW);
    glVertexAttrib4f(attribute::color, 1, 1, 1, 1);  // for meshes without colours
    const PropertySet viewValues = valuesOf(view, target);
    Driver driver;
    for (const Batch& batch : batches) drawBatch(batch, view, viewValues, driver);
    glBindVertexArray(0);
}

class Hash {
public:
    void add(std::size_t number) {
        value = (value ^ number) * 0x9E3779B97F4A7C15u;
        value ^= value >> 32;
    }
    void add(std::span<const float> numbers) {
        const auto bytes = std::as_bytes(numbers);
        add(std::hash<std::string_view>()({reinterpret_cast<const char*>(bytes.data()), bytes.size()}));
    }
    std::size_t value = 1;
};

// Changes with whatever the shaders are told.
std::size_t Drawing::look(const RenderTarget& target, const DrawView& view) const {
    Hash hash;
    hash.add(static_cast<std::size_t>(graphicsContext()));
    hash.add(static_cast<std::size_t>(target.description().samples));
    hash.add(static_cast<std::size_t>(view.clear) * 2 + view.invertCulling);
    const Color background = view.background;
    hash.add(std::array{background.r, background.g, background.b, background.a});
    hash.add(data.values);
    const PropertySet viewValues = valuesOf(view, target);
    std::vector<float> values;
    for (const Batch& batch : batches) {
        const Entry& entry = *batch.first;
        hash.add(entry.item->mesh->version());
        hash.add(static_cast<std::size_t>(entry.item->part));
        const std::uint64_t keywords = keywordsOf(entry);
        for (int pass = 0; pass < static_cast<int>(entry.shader->passes.size()); ++pass) {
            if (entry.item->pass >= 0 && entry.item->pass != pass) continue;
            const Program& program = programOf(*entry.shader, pass, keywords);
            const ShaderPass& settings = entry.shader->passes[static_cast<std::size_t>(pass)];
            hash.add(program.object.name());
            hash.add(
                static_cast<std::size_t>(settingOf(settings.cull, entry) * 2 + settingOf(settings.depthWrite, entry)));
            values.clear();
            for (const Uniform& uniform : program.uniforms) {
                const PropertyValue* const value = valueFor(uniform, entry, viewValues);
                if (uniform.unit < 0)
                    appendFloats(values, value, uniform);
                else if (const Texture* const texture = textureFor(uniform, value))
                    hash.add(texture->version());
            }
            hash.add(values);
        }
    }
    return hash.value;
}

// Lays the picture of an interface over what is there.
void layOver(const std::shared_ptr<RenderTarget>& picture, const DrawView& view) {
    static const Mesh whole = [] {
        Mesh mesh("Picture");
        mesh.vertices = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
        mesh.triangles() = {0, 1, 2, 2, 3, 0};
        mesh.apply();
        return mesh;
    }();
    static const Material material(findShader("Overlay"), "Overlay");
    PropertySet block;
    block.setTexture(propertyId("_MainTex"), picture);
    const DrawItem item{.mesh = &whole, .material = &material, .block = &block, .isFlat = true};
    draw({.target = view.target, .clear = view.clear}, {&item, 1});
}

}  // namespace

void draw(const DrawView& view, std::span<const DrawItem> items) {
    Drawing(view, items).drawInto(targetOf(view), view);
}

void draw(const DrawView& view, std::span<const DrawItem> items, StillPicture& still) {
    constexpr std::size_t fewestCalls = 6;  // fewer are drawn sooner than a picture of the whole view
    const Drawing drawing(view, items);
    RenderTarget& target = targetOf(view);
    const bool isWhole = coversTarget(view), isLayer = drawing.isFlat() && !view.viewport;
    if (!canDraw() || !(isWhole || isLayer) || drawing.batches.size() < fewestCalls ||
        !still.isStill(drawing.look(target, view)))
        return drawing.drawInto(target, view);

    const auto& picture = still.pictureFor(target);
    const bool isDrawn = std::exchange(still.isDrawn, true);
    if (isWhole) {
        if (isDrawn) return target.takePicture(*picture);
        drawing.drawInto(target, view);
        return picture->takePicture(target);
    }
    DrawView alone = view;
    alone.clear = ClearMode::color;
    alone.background = Color::clear();
    if (!isDrawn) drawing.drawInto(*picture, alone);
    layOver(picture, view);
}

const DrawStatistics& drawStatistics() { return statistics; }
void resetDrawStatistics() { statistics = {}; }

void addToFingerprint(std::span<const std::byte> bytes) {
    const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    statistics.fingerprint = statistics.fingerprint * 31 + std::hash<std::string_view>()(text);
}
