#include "engine/graphics/DrawList.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <epoxy/gl.h>
#include <map>
#include <tuple>
#include <utility>

#include "engine/base/Hash.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Programs.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Shader.h"
#include "engine/math/Plane.h"

namespace {

constexpr int firstTransparentQueue = 2500;

DrawStatistics statistics;

const Material& standInMaterial() {
    static const Material instance(standInShader(), "Stand-in");
    return instance;
}

using Entry = DrawList::Entry;
using Batch = DrawList::Batch;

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

void addInstance(std::vector<float>& values, const Entry& entry, const std::vector<const ShaderProperty*>& instanced) {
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

std::vector<Batch> makeBatches(const std::vector<Entry>& entries, std::vector<float>& instances) {
    std::vector<Batch> batches;
    for (const Entry& entry : entries) {
        const Entry* first = batches.empty() ? nullptr : batches.back().first;
        // Passes of transparent things can't be torn apart.
        const bool mayJoin = entry.material->renderQueue < firstTransparentQueue || entry.shader->passes.size() == 1;
        const bool joins = first && mayJoin && first->group == entry.group &&
                           sameForAll(*entry.shader, first->item->block, entry.item->block) &&
                           sameForAll(*entry.shader, first->item->partBlock, entry.item->partBlock);
        if (!joins) batches.push_back({&entry, 0, instances.size()});
        ++batches.back().count;
        addInstance(instances, entry, instancedProperties(*entry.shader));
        batches.back().end = instances.size();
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
                              reinterpret_cast<const void*>(batch.offset * sizeof(float) + i * sizeof(Vec4)));
        glVertexAttribDivisor(place, 1);
    }
}

unsigned instanceBuffer() {
    static GpuObject buffer;
    if (!buffer.isValid()) buffer.create(GpuKind::buffer);
    return buffer.name();
}

// For things with depth in front of an interface.
void spreadOverSamples(RenderTarget& target) {
    const auto picture = temporaryTarget({.width = target.width(), .height = target.height()});
    picture->limitTo(target.limits());
    picture->takePicture(target);
    picture->limitTo({});
    target.bindForDrawing();
    blit(*picture, &target);
    releaseTemporary(picture);
}

Rect viewportOf(const DrawView& view, const RenderTarget& target) {
    const auto pixel = [](float share, int size) { return std::floor(share * static_cast<float>(size) + 0.5f); };
    const auto at = [&](Vec2 shares) {
        return Vec2{pixel(shares.x, std::max(1, target.width() >> view.mip)),
                    pixel(shares.y, std::max(1, target.height() >> view.mip))};
    };
    const Rect shares = view.viewport.value_or(Rect{0, 0, 1, 1});
    return Rect::fromMinMax(at(shares.min()), max(at(shares.min()), at(shares.max())));
}

// What lies within the viewport and the target's limits; none is all of it.
std::vector<std::optional<Rect>> partsToDraw(const DrawView& view, const RenderTarget& target) {
    const Rect place = viewportOf(view, target);
    if (target.limits().empty()) return {view.viewport ? std::optional(place) : std::nullopt};
    std::vector<std::optional<Rect>> parts;
    for (const Rect& limit : target.limits()) parts.push_back(overlapOf(limit, place));
    return parts;
}

// Binds the target and clears what will be drawn.
void beginView(const DrawView& view, RenderTarget& target, bool isFlat) {
    if (isFlat && view.face == 0 && view.mip == 0) {
        target.bindPicture();
    } else {
        if (target.isAheadOfSamples() && !coversTarget(view)) spreadOverSamples(target);
        target.bindForDrawing(view.face, view.mip);
    }
    const Rect place = viewportOf(view, target);
    glViewport(static_cast<int>(place.x), static_cast<int>(place.y), static_cast<int>(place.width),
               static_cast<int>(place.height));
    if (view.clear == ClearMode::nothing) return;
    glDepthMask(GL_TRUE);
    glClearColor(view.background.r, view.background.g, view.background.b, view.background.a);
    for (const std::optional<Rect>& part : partsToDraw(view, target)) {
        setScissor(part);
        glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT |
                (view.clear == ClearMode::depth ? 0u : GL_COLOR_BUFFER_BIT));
    }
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

void drawBatch(const Batch& batch, const DrawView& view, std::span<const std::optional<Rect>> parts,
               const PropertySet& viewValues, Driver& driver) {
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
        for (const std::optional<Rect>& place : parts) {
            setScissor(place);
            glDrawElementsInstanced(GL_TRIANGLES, part.count,
                                    item.mesh->hasShortIndices() ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                                    reinterpret_cast<const void*>(part.offset), batch.count);
        }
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

}  // namespace

static Rect wholeOf(const RenderTarget& target) {
    return {0, 0, static_cast<float>(target.width()), static_cast<float>(target.height())};
}

Rect placeOf(const Bounds& box, const Matrix4& toClip, const RenderTarget& target) {
    const Vec2 size = wholeOf(target).size();
    Vec2 low = size, high;
    for (int corner = 0; corner < 8; ++corner) {
        const auto side = [&](int bit) { return corner >> bit & 1 ? 1.f : -1.f; };
        const Vec3 point = box.center + scale(box.extents, {side(0), side(1), side(2)});
        const Vec4 clip = toClip * Vec4{point.x, point.y, point.z, 1};
        if (clip.w <= 1e-4f) return wholeOf(target);  // behind the eye
        const Vec2 seen = scale(Vec2{clip.x / clip.w + 1, clip.y / clip.w + 1} / 2, size);
        low = min(low, seen);
        high = max(high, seen);
    }
    return Rect::fromMinMax(low, high);
}

bool coversTarget(const DrawView& view) { return view.clear >= ClearMode::color && !view.viewport; }

DrawList::DrawList(const DrawView& view, std::span<const DrawItem> items) : entries(visibleEntries(view, items)) {
    sortEntries(entries);
    batches = makeBatches(entries, instances);
}

bool DrawList::isFlat() const {
    return std::ranges::all_of(entries, [](const Entry& entry) { return entry.item->isFlat; });
}

void DrawList::drawInto(RenderTarget& target, const DrawView& view, std::span<const DrawnPart> places) const {
    target.create();
    const std::vector<std::optional<Rect>> all = partsToDraw(view, target);
    if (canDraw()) beginView(view, target, isFlat());
    if (batches.empty()) return;
    const PropertySet viewValues = valuesOf(view, target);
    Driver driver;
    if (canDraw()) {
        collectGpuObjects();
        glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer());
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(instances.size() * sizeof(float)), instances.data(),
                     GL_STREAM_DRAW);
        glVertexAttrib4f(attribute::color, 1, 1, 1, 1);  // for meshes without colours
    }
    const auto drawParts = [&](std::span<const std::optional<Rect>> wanted) {
        for (std::size_t i = 0; i < batches.size(); ++i) {
            std::vector<std::optional<Rect>> parts(wanted.begin(), wanted.end());
            if (!places.empty())
                std::erase_if(parts, [&](const auto& part) { return part && !part->overlaps(places[i].place); });
            if (parts.empty()) continue;
            count(batches[i]);
            if (canDraw()) drawBatch(batches[i], view, parts, viewValues, driver);
        }
    };
    // A processor that draws several samples a pixel also touches some just beyond a part's edge. A shadow would darken
    // them twice, unless the neighbouring part is drawn as a whole afterwards.
    if (target.description().samples > 1 && !isFlat())
        for (const std::optional<Rect>& part : all) drawParts({&part, 1});
    else
        drawParts(all);
    if (canDraw()) glBindVertexArray(0);
}

// Changes with whatever the shaders are told.
static std::size_t lookOf(const Entry& entry, std::span<const float> instances, const PropertySet& viewValues) {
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
        hash.add(static_cast<std::size_t>(settingOf(settings.cull, entry) * 2 + settingOf(settings.depthWrite, entry)));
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
    return hash.value;
}

static Rect placeOf(const DrawItem& item, const Matrix4& toClip, const RenderTarget& target) {
    if (item.isFlat) return placeOf(item.mesh->bounds(), toClip * item.world, target);
    if (item.bounds.extents != Vec3()) return placeOf(item.bounds, toClip, target);
    const bool isShrunk = transformed(item.mesh->bounds(), item.world).extents == Vec3();  // to nothing
    return isShrunk ? Rect{} : wholeOf(target);
}

std::vector<DrawnPart> DrawList::parts(const RenderTarget& target, const DrawView& view) const {
    const PropertySet viewValues = valuesOf(view, target);
    const Matrix4 toClip = view.projection * view.view;
    std::vector<DrawnPart> parts;
    parts.reserve(batches.size());
    for (const Batch& batch : batches) {
        const Mesh& mesh = *batch.first->item->mesh;
        DrawnPart& part = parts.emplace_back();
        part.look =
            lookOf(*batch.first, std::span(instances).subspan(batch.offset, batch.end - batch.offset), viewValues);
        part.content = mesh.version();
        part.mesh = &mesh;
        part.toClip = toClip * batch.first->item->world;
        for (const Entry& entry : std::span(batch.first, static_cast<std::size_t>(batch.count))) {
            const Rect place = placeOf(*entry.item, toClip, target);
            part.place = &entry == batch.first ? place : aroundBoth(part.place, place);
            for (const Bounds& piece : entry.item->pieces) part.instances.push_back(placeOf(piece, toClip, target));
            if (entry.item->pieces.empty() && batch.count > 1) part.instances.push_back(place);
        }
    }
    return parts;
}

const DrawStatistics& drawStatistics() { return statistics; }
void resetDrawStatistics() { statistics = {}; }
