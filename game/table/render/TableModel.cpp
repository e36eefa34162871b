/*
 * Fills table templates with generated meshes as they load, so that a template needs to hold only
 * the size, the look and the kind of part. A Workshop makes the pieces, then the light shows, and
 * enters their renderers and effects in the part's component. Models that have a cloth put
 * themselves on a list when they wake, and one hook for each run picks from it the cloth that a
 * camera's shaders use. Finished tables and rooms are instances of such templates.
 */
#include "game/table/render/TableModel.h"

#include <map>

#include "engine/base/PerRun.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/core/scene/SceneObjectExtensions.h"
#include "game/table/render/lighting/PlanarLightController.h"
#include "game/table/render/meshes/CueMeshes.h"
#include "game/table/render/meshes/RoomMeshes.h"
#include "game/table/render/meshes/TableMeshes.h"
#include "game/table/render/parts/EntireTable.h"
#include "game/table/render/parts/TableComponent.h"
#include "game/table/render/parts/TableEffects.h"
#include "game/table/render/parts/TableGuidelineGlows.h"
#include "game/table/render/parts/TableLightShows.h"
#include "game/table/render/parts/TableSubComponents.h"

namespace {

Object& show(std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material, Object& parent) {
    Object& shown = *createObject(mesh->name, &parent);
    // Cameras select by layer, so a piece has to be on the same one as the part it belongs to.
    shown.layer = parent.layer;
    auto& renderer = shown.addComponent<MeshRenderer>();
    renderer.mesh = std::move(mesh);
    renderer.setSharedMaterial(std::move(material));
    return shown;
}

// Baked into the light of the table, over all of the cloth.
void addWear(const TableShape& shape, Object& parent) {
    const auto add = [&](const char* name) -> Object& {
        Object& element = *createObject(name, &parent);
        // `cloth` holds half lengths, hence the factor of two.
        element.transform().setLocalScale({2 * shape.cloth.x, 2 * shape.cloth.y, 1});
        return element;
    };
    auto& shade = add("Shade").addComponent<PlanarShadowDecal>();
    shade.texture = resources().load<Texture>("textures/table/cloth-shade");
    shade.intensity = 0.8f;
    // The picture covers the whole cloth already, so it isn't repeated in mirror image.
    shade.mirrorX = shade.mirrorZ = false;
    auto& chalk = add("Chalk").addComponent<PlanarStaticTexturedLight>();
    chalk.texture = resources().load<Texture>("textures/table/cloth-chalk");
    chalk.intensity = 0.5f;
    chalk.mirrorX = chalk.mirrorZ = false;
}

// All levels and looks of a part share its meshes.
std::shared_ptr<Mesh> shared(const TableShape& shape, std::shared_ptr<Mesh> (*make)(const TableShape&)) {
    // The pointers are weak, so a mesh lives as long as something shows it and is made again on
    // the next request. The key is the address of the shape, which must therefore stay the same
    // object for each size.
    static PerRun<std::map<std::pair<const TableShape*, decltype(make)>, std::weak_ptr<Mesh>>> known;
    std::weak_ptr<Mesh>& place = (*known)[{&shape, make}];
    std::shared_ptr<Mesh> mesh = place.lock();
    if (!mesh) place = mesh = make(shape);
    return mesh;
}

// Gives a maker with two arguments the signature that `shared` expects. Each pair of maker and
// side becomes a function of its own, and so has its own key there.
template<auto make, bool isSide>
std::shared_ptr<Mesh> ofPocket(const TableShape& shape) {
    return make(shape, isSide);
}

// A part has one show and one sound: that of the effect which joined last.
void joinShow(TableComponent& part, Component& effect) {
    // The first effect's animator becomes the part's and runs the later ones too. On a frame with
    // glows and lasers that is the animator of the glows, but a valid sound of the lasers replaces
    // theirs.
    auto& own = getOrAddComponent<TableSubComponentAnimator>(effect.object());
    if (!part.animator) part.animator = &own;
    if (own.sfx.isValid()) part.animator->sfx = own.sfx;
    part.animator->effectControllers.emplace_back(&effect);
}

// Makes pieces below one object. Those of a pocket come out at the origin, facing the table.
struct Workshop {
    // Only references are held, so shape, look and parent must outlive the Workshop.
    const TableShape& shape;
    const TableLook& look;
    int level;
    Object& parent;

    // A look leaves out a piece by having no material for it; its mesh isn't made either.
    void add(std::shared_ptr<Mesh> (*make)(const TableShape&), std::shared_ptr<Material> material) const {
        if (material) show(shared(shape, make), std::move(material), parent);
    }

    template<bool isSide>
    void addPocket() const {
        add(ofPocket<pocketMesh, isSide>, look.leather);
        add(ofPocket<dropMesh, isSide>, look.drop);
        add(ofPocket<pocketTrimMesh, isSide>, look.trim(level));
    }

    void addPart(TablePartType type) const {
        switch (type) {
            case TablePartType::cornerPocket:
                return addPocket<false>();
            case TablePartType::sidePocket:
                return addPocket<true>();
            case TablePartType::felt:
                add(clothMesh, look.cloth(level));
                add(markMesh, look.marks);
                return addWear(shape, parent);
            case TablePartType::bumper:
                return add(cushionMesh, look.cloth(level));
            case TablePartType::frame:
                add(frameMesh, look.wood);
                add(legMesh, look.wood);
                add(sightMesh, look.sights);
                add(inlayMesh, look.inlay);
                add(frameTrimMesh, look.trim(level));
                return add(tableShadowMesh, look.shadow);
        }
    }

    void addGlows(TableComponent& frame) const {
        const auto angleOf = [](Vec2 place) { return std::atan2(place.y, place.x); };
        std::vector<Vec2> ring = sightPlaces(shape);
        // Sorted by angle round the table's centre, so that neighbours in the list are neighbours
        // on the rails and the search below works.
        std::ranges::sort(ring, {}, angleOf);

        Object& holder = *createObject("Glows", &parent);
        holder.layer = parent.layer;
        auto& glows = holder.addComponent<TableGuidelineGlows>();
        glows.baseGlowColor = look.glow;
        for (const Vec2 place : ring) {
            Object& glow = show(shared(shape, sightGlowMesh), look.sightGlow, holder);
            glow.transform().setLocalPosition({place.x, 0, place.y});
            glows.topGlows.emplace_back(glow.getComponent<Renderer>());
        }
        // Stores the last light before each pocket in the order of angles. With lights at -2, -1,
        // 0.5 and 1.5 and a pocket at 1, the search finds index 3 and 2 is stored. A pocket that
        // precedes all lights gets -1.
        for (const Vec2 pocket : shape.pockets)
            glows.lightByPocket.push_back(
                static_cast<int>(std::ranges::lower_bound(ring, angleOf(pocket), {}, angleOf) - ring.begin()) - 1);
        glows.sideGlows.emplace_back(show(shared(shape, inlayMesh), look.inlayGlow, holder).getComponent<Renderer>());
        joinShow(frame, glows);
    }

    void addLasers(TableComponent& frame) const {
        constexpr float beyondCloth = 0.15f;
        auto& lasers =
            *instantiate(resources().load<Template>("table/Lasers"), &parent)->getComponent<TableLaserGroup>();
        // The lasers stand outside the cloth by the same distance on all sides: a half width of
        // 0.5 gives an `xHalf` of 0.65.
        lasers.positions = {.yOffset = shape.railHeight() + 0.02f,
                            .xHalf = shape.cloth.x + beyondCloth,
                            .zHalf = shape.cloth.y + beyondCloth,
                            .radius = beyondCloth};
        joinShow(frame, lasers);
    }

    // Only the globe gives way to the camera, not the rest of the pocket.
    void addGlobe(TableComponent& pocket) const {
        Object& globe = *instantiate(resources().load<Template>("table/PlasmaGlobe"), &parent);
        const std::vector<Renderer*> renderers = globe.getComponentsInChildren<Renderer>(true);
        // Replaces the whole list, so that only the globe's renderers fade.
        pocket.fadeableRenderers.assign(renderers.begin(), renderers.end());
        pocket.fadeableEffectsControllers.emplace_back(globe.getComponent<PlasmaGlobe>());
        pocket.fader = globe.getComponent<TableSubComponentFader>();
        // Set up once the pocket has its renderers, effect and fader.
        globe.getComponentInChildren<CameraInvisibilityTrigger>(true)->setupComponent();
        joinShow(pocket, *globe.getComponent<PlasmaGlobe>());
    }

    void addShows(TableComponent& part) const {
        const bool isFrame = part.componentType() == TablePartType::frame;
        // Black stands for a look without glows. Glows come before lasers because the first to
        // join provides the animator.
        if (isFrame && look.glow != Color::black()) addGlows(part);
        if (isFrame && look.hasLasers) addLasers(part);
        if (part.componentType() == TablePartType::cornerPocket && look.hasGlobes) addGlobe(part);
    }

    void addWholeTable() const {
        for (const auto type : {TablePartType::felt, TablePartType::bumper, TablePartType::frame}) addPart(type);
        for (int pocket = 0; pocket < 6; ++pocket) {
            const auto index = static_cast<std::size_t>(pocket);
            Object& place = *createObject("Pocket " + std::to_string(pocket), &parent);
            place.layer = parent.layer;
            place.transform().setLocalPosition({shape.pockets[index].x, 0, shape.pockets[index].y});
            place.transform().setLocalEulerAngles({0, TableCustomizationConstants::cPOCKET_ROTATION_BY_IDX[index], 0});
            // The same shape, look and level, but with the pocket's own object as parent, so that
            // pieces made at the origin take on its place and rotation.
            Workshop{shape, look, level, place}.addPart(TableShape::isSide(pocket) ? TablePartType::sidePocket
                                                                                   : TablePartType::cornerPocket);
        }
    }
};

// Kept for each run, so the list and the mark that the hook is set start afresh together.
struct Cloths {
    std::vector<Ref<TableModel>> models;
    bool isHooked = false;
};
PerRun<Cloths> cloths;

// A model without a part component counts as level 0, which has no trim.
int levelOf(const TableModel& model) {
    const auto* const part = model.getComponent<TableComponent>();
    return part ? part->id.stage : 0;
}

}  // namespace

void TableLook::describe(TypeDescription<TableLook>& type) {
    type.name("TableLook")
        .field("cloths", &TableLook::cloths)
        .field("trims", &TableLook::trims)
        .field("marks", &TableLook::marks)
        .field("wood", &TableLook::wood)
        .field("leather", &TableLook::leather)
        .field("sights", &TableLook::sights)
        .field("inlay", &TableLook::inlay)
        .field("glow", &TableLook::glow)
        .field("sightGlow", &TableLook::sightGlow)
        .field("inlayGlow", &TableLook::inlayGlow)
        .field("hasLasers", &TableLook::hasLasers)
        .field("hasGlobes", &TableLook::hasGlobes)
        .field("drop", &TableLook::drop)
        .field("shadow", &TableLook::shadow);
}

const std::shared_ptr<Material>& TableLook::cloth(int level) const {
    // Levels beyond the list get the last cloth: level 5 of three cloths gives index 2. With no
    // cloths at all, `at` throws.
    return cloths.at(std::min(static_cast<std::size_t>(level), cloths.size() - 1));
}

std::shared_ptr<Material> TableLook::trim(int level) const {
    // Trims begin at level 1, so level 1 gives index 0. With two trims, level 2 and all above it
    // give index 1. The null for the rest makes `add` skip the piece.
    return level < 1 || trims.empty() ? nullptr : trims[std::min(static_cast<std::size_t>(level), trims.size()) - 1];
}

void TableModel::describe(TypeDescription<TableModel>& type) {
    type.name("TableModel")
        .base<Component>()
        .field("feet", &TableModel::feet)
        .field("look", &TableModel::look)
        .field("isWhole", &TableModel::isWhole);
}

void TableModel::onTemplateLoaded() {
    if (!look || getComponentInChildren<MeshRenderer>(true)) return;  // made already, in a template that this one uses
    const Workshop workshop{TableShape::ofSize(feet), *look, levelOf(*this), object()};
    auto* const part = getComponent<TableComponent>();
    // `isWhole` takes precedence over the kind of part. Shows are added only where a part
    // component can hold them.
    if (isWhole)
        workshop.addWholeTable();
    else if (part)
        workshop.addPart(part->componentType());
    if (part) workshop.addShows(*part);

    // Pieces are named after their meshes, which is why the shadow can be looked up by name.
    // Without one, the renderers already entered stay.
    Object* const shadow = object().findChild("Shadow");
    if (!shadow) return;
    if (part) part->shadowRenderer = shadow->getComponent<Renderer>();
    if (auto* const whole = getComponent<EntireTable>()) whole->shadowRenderer = shadow->getComponent<Renderer>();
}

void TableModel::onWake() {
    const auto* const part = getComponent<TableComponent>();
    // Only models with a cloth are listed, and only with a look, on which the shader hook relies.
    if (!look || !(isWhole || (part && part->componentType() == TablePartType::felt))) return;
    // Drops models that are gone, so the list doesn't grow as tables come and go.
    std::erase_if(cloths->models, [](const Ref<TableModel>& model) { return !model; });
    cloths->models.emplace_back(this);
    // The exchange returns the old value, so only the first model of a run adds the hook.
    if (!std::exchange(cloths->isHooked, true)) addShaderTeller(tellShadersOfTableSeen);
}

// Balls mirror the cloth and shaders darken its border, so all of them have to know it. Of several tables each camera
// has the nearest that it can see.
void TableModel::tellShadersOfTableSeen(const Camera& camera) {
    static const PropertyId size = propertyId("_ClothSize"), color = propertyId("_ClothColor"),
                            ofMaterial = propertyId("_Color");
    const auto wayTo = [&](const TableModel& model) {
        return distance(model.transform().position(), camera.transform().position());
    };
    const TableModel* seen = nullptr;
    for (const Ref<TableModel>& model : cloths->models)
        if (model && model->object().isActive() && (camera.cullingMask & maskOf(model->object().layer)) &&
            (!seen || wayTo(*model) < wayTo(*seen)))
            seen = model.get();
    // With no table in view, the values set for an earlier camera remain.
    if (!seen) return;
    const Vec2 half = TableShape::ofSize(seen->feet).cloth;
    globalProperties().setVector(size, {half.x, half.y, 0, 0});
    // Uses the level as the Workshop does, so the colour is that of the cloth on show.
    globalProperties().setColor(color, seen->look->cloth(levelOf(*seen))->getColor(ofMaterial));
}

Object& buildTable(int feet, const std::string& look) {
    // Seven feet is the size without a suffix: a look named X is loaded from "X" at 7 feet and
    // from "X9Foot" at 9.
    const std::string size = feet == 7 ? "" : std::to_string(feet) + "Foot";
    Object& table = *instantiate(resources().load<Template>("PoolTables/" + look + size + "/EntireTable"));
    const auto& whole = *table.getComponent<EntireTable>();
    auto& light = table.addComponent<PlanarLightController>();
    // The order matters: the elements are handed over first, then compiled into the static light,
    // and the resulting textures go to the renderers last.
    light.setPlanarElements(whole.planarElements);
    light.compileStaticLighting();
    light.assignPlanarTextures(TablePartType::felt, whole.renderers, PlanarDynamicDir::Top);
    return table;
}

Object& buildRoom() { return *instantiate(resources().load<Template>("rooms/Room")); }

void describe(EnumDescription<MadeMesh::Shape>& type) {
    using enum MadeMesh::Shape;
    type.value("cue", cue)
        .value("cueShadow", cueShadow)
        .value("floor", floor)
        .value("walls", walls)
        .value("ceiling", ceiling)
        .value("gull", gull);
}

void MadeMesh::describe(TypeDescription<MadeMesh>& type) {
    type.name("MadeMesh").base<Component>().field("shape", &MadeMesh::shape);
}

void MadeMesh::onTemplateLoaded() {
    // Indexed by the value of `shape`, so the order must be that of the enum. A new shape needs an
    // entry here and a name in the description above.
    constexpr std::shared_ptr<Mesh> (*makers[])() = {cueMesh,  cueShadowMesh, floorMesh,
                                                     wallMesh, ceilingMesh,   gullMesh};
    auto* const renderer = getComponent<MeshRenderer>();
    // A mesh that is there already is kept.
    if (renderer && !renderer->mesh) renderer->mesh = makers[static_cast<int>(shape)]();
}
