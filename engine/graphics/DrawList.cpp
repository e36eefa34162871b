/*
 * Turns the items given to a view into an ordered list of instanced OpenGL calls and draws them
 * into a target. The constructor drops what the view can't see, sorts the rest and joins
 * neighbours into batches, whose floats for each object lie back to back in one array. Drawing
 * clears the target, uploads that array in one go and issues the batches for the wanted parts of
 * the target. The same batches can also be described as hashes and pixel rectangles. Handed back
 * to the drawing, these rectangles let it skip batches that lie outside the wanted parts.
 */
#include "engine/graphics/DrawList.h"

#include <algorithm>
#include <cmath>
#include <epoxy/gl.h>
#include <map>
#include <tuple>
#include <utility>

#include "engine/graphics/DrawState.h"
#include "engine/graphics/Passes.h"
#include "engine/graphics/Programs.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/Shader.h"
#include "engine/math/Plane.h"

namespace {

// Parts the two ways of sorting and joining: below it, nearness and equal state decide; from it
// on, the order from back to front must survive, because blending depends on it.
constexpr int firstTransparentQueue = 2500;

// Adds up over all lists until `resetDrawStatistics`. Culled items are counted when a list is
// built, the rest when it is drawn, so a list that is drawn twice counts its calls twice but its
// culled items once.
DrawStatistics statistics;

// Takes the place of a missing material and of one without a shader, so that every entry has a
// shader and later code can use it without a check.
const Material& standInMaterial() {
    static const Material instance(standInShader(), "Stand-in");
    return instance;
}

using Entry = DrawList::Entry;
using Batch = DrawList::Batch;

// What may be drawn in one call, unless the blocks differ.
auto groupKey(const Entry& entry) {
    // Pointers are compared, not contents: two materials with equal values still make two groups.
    const DrawItem& item = *entry.item;
    return std::tuple(entry.material, item.mesh, item.part, item.pass, entry.mirrored, item.surroundings);
}

// The entries keep pointers into `items` and to their materials, so both must outlive the result.
std::vector<Entry> visibleEntries(const DrawView& view, std::span<const DrawItem> items) {
    const FrustumPlanes planes = frustumPlanes(view.projection * view.view);
    std::vector<Entry> entries;
    entries.reserve(items.size());
    for (const DrawItem& item : items) {
        // The order of these tests matters: the mesh must exist before its parts are counted, and
        // the index must be in range before it is used.
        const bool isEmpty = !item.mesh || item.part < 0 || item.part >= static_cast<int>(item.mesh->parts.size()) ||
                             item.mesh->parts[static_cast<std::size_t>(item.part)].empty();
        // A layer outside 0 to 31 has no bit in the mask and is seen by every view; testing for it
        // first also keeps the shift in range. Layer 5 is seen when bit 5 of the mask is set.
        const bool isInLayer = item.layer < 0 || item.layer > 31 || (view.cullingMask >> item.layer & 1);
        // Extents of zero mean that the bounds aren't known. Such an item skips the frustum test
        // and is kept.
        if (isEmpty || !isInLayer || (item.bounds.extents != Vec3() && !overlaps(planes, item.bounds))) {
            ++statistics.culled;
            continue;
        }
        const Material& material = item.material && item.material->shader ? *item.material : standInMaterial();
        // Without bounds, the origin of the object stands in for its centre when depths are
        // compared.
        const Vec3 center = item.bounds.extents != Vec3() ? item.bounds.center : item.world.transformPoint({});
        // The view looks along its negative z axis, so the sign is turned to make depth grow with
        // distance: a centre at z = -7 gets depth 7. A negative determinant means that the matrix
        // mirrors the mesh, which reverses the winding of its triangles. The group is filled in by
        // `sortEntries`.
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
        // The number offered is the count of groups before the insertion, so it is also the index
        // of the new element in `nearest`. The third distinct key gets 2, and its depth becomes
        // `nearest[2]`.
        const auto [known, isNew] = groups.try_emplace(groupKey(entry), static_cast<int>(groups.size()));
        entry.group = known->second;
        if (isNew)
            nearest.push_back(entry.depth);
        else
            nearest[static_cast<std::size_t>(entry.group)] =
                std::min(nearest[static_cast<std::size_t>(entry.group)], entry.depth);
    }
    // Each comparison ends with the items' addresses. Since the items lie in one span, full ties
    // keep the order of the list, and the result doesn't change from frame to frame while the
    // input is the same.
    std::ranges::sort(entries, [&](const Entry& a, const Entry& b) {
        const int queueA = a.material->renderQueue, queueB = b.material->renderQueue;
        if (queueA != queueB) return queueA < queueB;
        // Both queues are equal here, so looking at one of them is enough.
        if (queueA >= firstTransparentQueue) {
            if (a.item->order != b.item->order) return a.item->order < b.item->order;
            if (a.depth != b.depth) return a.depth > b.depth;
            return a.item < b.item;
        }
        // The nearest member places the whole group. If A has depths 3 and 40 and B has 10, the
        // order is A3, A40, B10, which lets A go out in one call.
        const float nearA = nearest[static_cast<std::size_t>(a.group)],
                    nearB = nearest[static_cast<std::size_t>(b.group)];
        if (nearA != nearB) return nearA < nearB;
        // Without this, two groups with the same nearest depth would mix, and each change between
        // them would start a new batch.
        if (a.group != b.group) return a.group < b.group;
        if (a.depth != b.depth) return a.depth < b.depth;
        return a.item < b.item;
    });
}

// A property that the shader doesn't declare counts as not instanced, so a difference in it keeps
// two entries apart.
bool isInstanced(const Shader& shader, PropertyId id) {
    const ShaderProperty* property = shader.property(id);
    return property && property->instanced;
}

// Equal in all values that can't differ within one call.
bool sameForAll(const Shader& shader, const PropertySet* a, const PropertySet* b) {
    // Stands in for a missing block, so that null and an empty block compare as equal.
    static const std::vector<PropertySet::Entry> none;
    if (a == b) return true;
    // Both lists are walked in step, passing over instanced properties, as those travel with each
    // object. If one block holds an instanced tint and a gloss and the other just the same gloss,
    // they match.
    const std::vector<PropertySet::Entry>&left = a ? a->all() : none, &right = b ? b->all() : none;
    std::size_t i = 0, j = 0;
    while (true) {
        while (i < left.size() && isInstanced(shader, left[i].id)) ++i;
        while (j < right.size() && isInstanced(shader, right[j].id)) ++j;
        // If one list ends while the other still has a value that isn't instanced, the blocks
        // differ.
        if (i == left.size() || j == right.size()) return i == left.size() && j == right.size();
        if (!(left[i++] == right[j++])) return false;
    }
}

// Batches point into `entries` and cover `count` neighbours from `first` on, so the entries must
// be sorted before and must not move afterwards. Comparing with the last batch is enough, because
// sorting has put equal solid things side by side.
std::vector<Batch> makeBatches(const std::vector<Entry>& entries, std::vector<float>& instances) {
    std::vector<Batch> batches;
    for (const Entry& entry : entries) {
        const Entry* first = batches.empty() ? nullptr : batches.back().first;
        // Passes of transparent things can't be torn apart.
        const bool mayJoin = entry.material->renderQueue < firstTransparentQueue || entry.shader->passes.size() == 1;
        // With two passes, joining transparent A and B would draw the first pass of both before
        // the second of either, and A's second pass would land on top of B. With a single pass the
        // instances simply follow each other in order.
        const bool joins = first && mayJoin && first->group == entry.group &&
                           sameForAll(*entry.shader, first->item->block, entry.item->block) &&
                           sameForAll(*entry.shader, first->item->partBlock, entry.item->partBlock);
        // Offset and end count floats, not bytes or objects. With two instanced properties an
        // object takes 12 + 8 = 20 floats, so a batch of three that starts at 40 ends at 100.
        if (!joins) batches.push_back({&entry, 0, instances.size()});
        ++batches.back().count;
        addInstance(instances, entry);
        batches.back().end = instances.size();
    }
    return batches;
}

// Describes the layout written by `addInstance`: three matrix rows, then one vector for each
// instanced property. Two properties give a stride of 5 * 16 = 80 bytes. The vertex array of the
// mesh and the instance buffer must be bound already, since OpenGL records both in these calls.
void bindInstances(const Batch& batch) {
    const std::size_t instanced = instancedProperties(*batch.first->shader).size();
    const auto stride = static_cast<GLsizei>((3 + instanced) * sizeof(Vec4));
    for (std::size_t i = 0; i < 3 + attribute::mostInstanced; ++i) {
        const auto place = static_cast<unsigned>(attribute::objectRow + i);
        // An earlier batch with more instanced properties may have left these switched on for the
        // same mesh.
        if (i >= 3 + instanced) {
            glDisableVertexAttribArray(place);
            continue;
        }
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, 4, GL_FLOAT, GL_FALSE, stride,
                              reinterpret_cast<const void*>(batch.offset * sizeof(float) + i * sizeof(Vec4)));
        // Moves on once per object instead of once per vertex.
        glVertexAttribDivisor(place, 1);
    }
}

// One buffer serves all lists. It is created at the first call, which therefore needs a current
// OpenGL context.
unsigned instanceBuffer() {
    static GpuObject buffer;
    if (!buffer.isValid()) buffer.create(GpuKind::buffer);
    return buffer.name();
}

// For things with depth in front of an interface.
void spreadOverSamples(RenderTarget& target) {
    // A target can't be read while it is drawn to, so its picture takes a detour through a
    // temporary one. The limits keep the copy to the parts in use and are lifted again before the
    // temporary goes back.
    const auto picture = temporaryTarget({.width = target.width(), .height = target.height()});
    picture->limitTo(target.limits());
    picture->takePicture(target);
    picture->limitTo({});
    target.bindForDrawing();
    blit(*picture, &target);
    releaseTemporary(picture);
}

// Both edges are rounded, not the size, so neighbouring viewports meet without a gap: on 101
// pixels the halves become 0 to 51 and 51 to 101. Smaller mip levels halve the size but keep at
// least one pixel.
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
        // A view that clears the colour of the whole target would wipe the copied picture at once,
        // so the copy is spared then.
        if (target.isAheadOfSamples() && !coversTarget(view)) spreadOverSamples(target);
        target.bindForDrawing(view.face, view.mip);
    }
    const Rect place = viewportOf(view, target);
    glViewport(static_cast<int>(place.x), static_cast<int>(place.y), static_cast<int>(place.width),
               static_cast<int>(place.height));
    if (view.clear == ClearMode::nothing) return;
    // `glClear` obeys the depth mask. If the last material drawn had switched depth writing off,
    // the old depth would stay.
    glDepthMask(GL_TRUE);
    glClearColor(view.background.r, view.background.g, view.background.b, view.background.a);
    // `glClear` ignores the viewport but obeys the scissor, so the scissor is what keeps the rest
    // of the target untouched.
    for (const std::optional<Rect>& part : partsToDraw(view, target)) {
        setScissor(part);
        glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT |
                (view.clear == ClearMode::depth ? 0u : GL_COLOR_BUFFER_BIT));
    }
}

PropertySet valuesOf(const DrawView& view, const RenderTarget& target) {
    static const PropertyId viewProjection = propertyId("_ViewProjection"),
                            cameraPosition = propertyId("_CameraPosition"), targetSize = propertyId("_TargetSize");
    // The inverse of the view matrix is the pose of the camera: its fourth column is the position,
    // its third points backwards, towards the viewer.
    const Matrix4 world = inverse(view.view);
    // This element is 0 in a perspective projection and 1 in an orthographic one.
    const bool isOrthographic = view.projection.columns[3].w != 0;
    PropertySet values;
    values.setMatrix(viewProjection, view.projection * view.view);
    // The w tells points (1) from directions (0).
    const Vec4 toViewer = isOrthographic ? world.columns[2] : world.columns[3];
    values.setVector(cameraPosition, {toViewer.x, toViewer.y, toViewer.z, isOrthographic ? 0.0f : 1.0f});
    const auto width = static_cast<float>(target.width()), height = static_cast<float>(target.height());
    // The size comes with its reciprocals: 200 by 100 is sent as 200, 100, 0.005, 0.01.
    values.setVector(targetSize, {width, height, 1 / width, 1 / height});
    return values;
}

// The order of binding matters: the mesh first, as the attributes are recorded in its vertex
// array, then the buffer that they will read, then the attributes. A negative `item.pass` draws
// all passes, another value just that one.
void drawBatch(const Batch& batch, const DrawView& view, std::span<const std::optional<Rect>> parts,
               const PropertySet& viewValues, DrawState& state) {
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
        state.use(program, entry.shader->passes[static_cast<std::size_t>(pass)], entry, viewValues, view.invertCulling);
        for (const std::optional<Rect>& place : parts) {
            setScissor(place);
            glDrawElementsInstanced(GL_TRIANGLES, part.count,
                                    item.mesh->hasShortIndices() ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                                    reinterpret_cast<const void*>(part.offset), batch.count);
        }
    }
}

// Two passes over 10 objects of 36 indices count as 2 calls and 2 * 10 * 12 = 240 triangles.
// Several scissor parts drawn in one go don't raise the numbers.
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

// Projects the eight corners and takes the rectangle around them. It isn't cut off at the target's
// edges, so it can reach beyond them.
Rect placeOf(const Bounds& box, const Matrix4& toClip, const RenderTarget& target) {
    const Vec2 size = wholeOf(target).size();
    Vec2 low = size, high;
    for (int corner = 0; corner < 8; ++corner) {
        // Each bit of the number picks a side on one axis: corner 5, binary 101, is +x, -y, +z.
        const auto side = [&](int bit) { return corner >> bit & 1 ? 1.f : -1.f; };
        const Vec3 point = box.center + scale(box.extents, {side(0), side(1), side(2)});
        const Vec4 clip = toClip * Vec4{point.x, point.y, point.z, 1};
        // Dividing by a w near zero or below it would throw the corner far off or to the opposite
        // side.
        if (clip.w <= 1e-4f) return wholeOf(target);  // behind the eye
        // Clip space runs from -1 to 1, so 0 on a target 200 pixels wide lands on (0 + 1) / 2 *
        // 200 = 100.
        const Vec2 seen = scale(Vec2{clip.x / clip.w + 1, clip.y / clip.w + 1} / 2, size);
        low = min(low, seen);
        high = max(high, seen);
    }
    return Rect::fromMinMax(low, high);
}

// Relies on the order of `ClearMode`, in which the modes from `color` on clear the colour too. A
// viewport rules it out even if it spans everything.
bool coversTarget(const DrawView& view) { return view.clear >= ClearMode::color && !view.viewport; }

DrawList::DrawList(const DrawView& view, std::span<const DrawItem> items) : entries(visibleEntries(view, items)) {
    sortEntries(entries);
    batches = makeBatches(entries, instances);
}

// Also true for an empty list.
bool DrawList::isFlat() const {
    return std::ranges::all_of(entries, [](const Entry& entry) { return entry.item->isFlat; });
}

void DrawList::drawInto(RenderTarget& target, const DrawView& view, std::span<const DrawnPart> places) const {
    target.create();
    const std::vector<std::optional<Rect>> all = partsToDraw(view, target);
    // Comes before the return for an empty list, because a view that sees nothing must still clear
    // its part.
    if (canDraw()) beginView(view, target, isFlat());
    if (batches.empty()) return;
    const PropertySet viewValues = valuesOf(view, target);
    // Starts out knowing nothing, so the first batch sets all state, whatever other code has left
    // behind.
    DrawState state;
    if (canDraw()) {
        collectGpuObjects();
        glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer());
        // The floats of all batches go up together; each batch finds its own through its offset.
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(instances.size() * sizeof(float)), instances.data(),
                     GL_STREAM_DRAW);
        glVertexAttrib4f(attribute::color, 1, 1, 1, 1);  // for meshes without colours
    }
    // `places` runs parallel to `batches`, so it must come from `parts` of this same list. A part
    // without a rectangle is the whole target and stays in. A batch with no part left is neither
    // drawn nor counted.
    const auto drawParts = [&](std::span<const std::optional<Rect>> wanted) {
        for (std::size_t i = 0; i < batches.size(); ++i) {
            std::vector<std::optional<Rect>> parts(wanted.begin(), wanted.end());
            if (!places.empty())
                std::erase_if(parts, [&](const auto& part) { return part && !part->overlaps(places[i].place); });
            if (parts.empty()) continue;
            count(batches[i]);
            if (canDraw()) drawBatch(batches[i], view, parts, viewValues, state);
        }
    };
    // A processor that draws several samples a pixel also touches some just beyond a part's edge. A shadow would darken
    // them twice, unless the neighbouring part is drawn as a whole afterwards.
    if (target.description().samples > 1 && !isFlat())
        for (const std::optional<Rect>& part : all) drawParts({&part, 1});
    else
        drawParts(all);
    statistics.programChanges += state.programChanges;
    if (canDraw()) glBindVertexArray(0);
}

// Flat items are measured by their mesh, taken through the world matrix, others by their bounds in
// the world. Without bounds the whole target is assumed, unless the object is scaled down to a
// point and covers nothing.
static Rect placeOf(const DrawItem& item, const Matrix4& toClip, const RenderTarget& target) {
    if (item.isFlat) return placeOf(item.mesh->bounds(), toClip * item.world, target);
    if (item.bounds.extents != Vec3()) return placeOf(item.bounds, toClip, target);
    const bool isShrunk = transformed(item.mesh->bounds(), item.world).extents == Vec3();  // to nothing
    return isShrunk ? Rect{} : wholeOf(target);
}

// Gives one element for each batch, in the order of drawing, as `drawInto` expects of its
// `places`.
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
        // Uses the matrix of the first object; the others' matrices are covered by the instance
        // floats that go into `look`.
        part.toClip = toClip * batch.first->item->world;
        for (const Entry& entry : std::span(batch.first, static_cast<std::size_t>(batch.count))) {
            const Rect place = placeOf(*entry.item, toClip, target);
            // The first rectangle is taken as it is. Joining it with an empty one could stretch
            // the result to the corner at 0, 0.
            part.place = &entry == batch.first ? place : aroundBoth(part.place, place);
            for (const Bounds& piece : entry.item->pieces) part.instances.push_back(placeOf(piece, toClip, target));
            // A lone object without pieces adds nothing here, as `place` already tells all. Three
            // objects, one of them with 4 pieces, give 4 + 2 = 6 rectangles.
            if (entry.item->pieces.empty() && batch.count > 1) part.instances.push_back(place);
        }
    }
    return parts;
}

const DrawStatistics& drawStatistics() { return statistics; }
void resetDrawStatistics() { statistics = {}; }
