#include "game/table/render/TableModel.h"

#include "engine/graphics/MeshRenderer.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/lighting/PlanarLightController.h"
#include "game/table/render/meshes/CueMeshes.h"
#include "game/table/render/meshes/RoomMeshes.h"
#include "game/table/render/meshes/TableMeshes.h"
#include "game/table/render/parts/TableComponent.h"
#include "game/table/render/reflections/MirrorScript.h"

namespace {

Object& show(std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material, Object& parent) {
    Object& shown = *createObject(mesh->name, &parent);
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
        element.transform().setLocalScale({2 * shape.cloth.x, 2 * shape.cloth.y, 1});
        return element;
    };
    auto& shade = add("Shade").addComponent<PlanarShadowDecal>();
    shade.texture = resources().load<Texture>("textures/table/cloth-shade");
    shade.intensity = 0.8f;
    shade.mirrorX = shade.mirrorZ = false;
    auto& chalk = add("Chalk").addComponent<PlanarStaticTexturedLight>();
    chalk.texture = resources().load<Texture>("textures/table/cloth-chalk");
    chalk.intensity = 0.5f;
    chalk.mirrorX = chalk.mirrorZ = false;
}

void tellShaders(const TableShape& shape, const TableLook& look) {
    static const PropertyId size = propertyId("_ClothSize"), color = propertyId("_ClothColor"),
                            ofMaterial = propertyId("_Color");
    globalProperties().setVector(size, {shape.cloth.x, shape.cloth.y, 0, 0});
    if (look.cloth) globalProperties().setColor(color, look.cloth->getColor(ofMaterial));
}

void addRoom(Object& parent) {
    Object& floor = show(floorMesh(), resources().load<Material>("materials/table/floor"), parent);
    floor.transform().setLocalPosition({0, floorHeight, 0});
    floor.addComponent<BlockPropertyController>();
    floor.addComponent<MirrorScript>().mirrorData = resources().load<MirrorData>("looks/floor-mirror");
    show(wallMesh(), resources().load<Material>("materials/table/wall"), parent);
}

}  // namespace

void TableLook::describe(TypeDescription<TableLook>& type) {
    type.name("TableLook")
        .field("cloth", &TableLook::cloth)
        .field("marks", &TableLook::marks)
        .field("wood", &TableLook::wood)
        .field("leather", &TableLook::leather)
        .field("sights", &TableLook::sights)
        .field("drop", &TableLook::drop);
}

void TableModel::describe(TypeDescription<TableModel>& type) {
    type.name("TableModel")
        .base<Component>()
        .field("feet", &TableModel::feet)
        .field("look", &TableModel::look)
        .field("isWhole", &TableModel::isWhole);
}

void TableModel::onTemplateLoaded() {
    if (!look || object().childCount() > 0) return;  // made already, in the template that this one uses
    const TableShape& shape = TableShape::ofSize(feet);
    if (isWhole)
        addWholeTable(shape, *look, object());
    else if (const auto* const part = getComponent<TableComponent>())
        addTablePart(part->componentType(), shape, *look, object());
}

// Balls mirror the cloth and shaders darken its border, so all of them have to know it.
void TableModel::onWake() {
    const auto* const part = getComponent<TableComponent>();
    if (look && (isWhole || (part && part->componentType() == TablePartType::felt)))
        tellShaders(TableShape::ofSize(feet), *look);
}

void addTablePart(TablePartType type, const TableShape& shape, const TableLook& look, Object& parent) {
    switch (type) {
        case TablePartType::cornerPocket:
        case TablePartType::sidePocket: {
            const bool isSide = type == TablePartType::sidePocket;
            show(pocketMesh(shape, isSide), look.leather, parent);
            show(dropMesh(shape, isSide), look.drop, parent);
            break;
        }
        case TablePartType::felt:
            show(clothMesh(shape), look.cloth, parent);
            show(markMesh(shape), look.marks, parent);
            addWear(shape, parent);
            break;
        case TablePartType::bumper:
            show(cushionMesh(shape), look.cloth, parent);
            break;
        case TablePartType::frame:
            show(frameMesh(shape), look.wood, parent);
            show(legMesh(shape), look.wood, parent);
            show(sightMesh(shape), look.sights, parent);
            break;
    }
}

void addWholeTable(const TableShape& shape, const TableLook& look, Object& parent) {
    for (const auto type : {TablePartType::felt, TablePartType::bumper, TablePartType::frame})
        addTablePart(type, shape, look, parent);
    for (int pocket = 0; pocket < 6; ++pocket) {
        const auto index = static_cast<std::size_t>(pocket);
        Object& place = *createObject("Pocket " + std::to_string(pocket), &parent);
        place.transform().setLocalPosition({shape.pockets[index].x, 0, shape.pockets[index].y});
        place.transform().setLocalEulerAngles({0, TableCustomizationConstants::cPOCKET_ROTATION_BY_IDX[index], 0});
        addTablePart(TableShape::isSide(pocket) ? TablePartType::sidePocket : TablePartType::cornerPocket, shape, look,
                     place);
    }
}

Object& buildTable(int feet, const std::string& lookName, Object* parent) {
    const auto look = resources().load<TableLook>("looks/" + lookName);
    if (!look) throw Exception("There is no table look " + lookName);
    const TableShape& shape = TableShape::ofSize(feet);
    Object& table = *createObject("Table", parent);
    addWholeTable(shape, *look, table);
    tellShaders(shape, *look);

    PlanarElements elements;
    elements.addMissing(table);
    auto& light = table.addComponent<PlanarLightController>();
    light.setPlanarElements(elements);
    light.compileStaticLighting();
    std::vector<Ref<Renderer>> renderers;
    for (Renderer* const renderer : table.getComponentsInChildren<Renderer>()) renderers.push_back(renderer);
    light.assignPlanarTextures(TablePartType::felt, renderers, PlanarDynamicDir::Top);
    return table;
}

void RoomModel::describe(TypeDescription<RoomModel>& type) { type.name("RoomModel").base<Component>(); }

void RoomModel::onTemplateLoaded() {
    if (object().childCount() == 0) addRoom(object());
}

void describe(EnumDescription<MadeMesh::Shape>& type) {
    type.value("cue", MadeMesh::Shape::cue).value("cueShadow", MadeMesh::Shape::cueShadow);
}
void MadeMesh::describe(TypeDescription<MadeMesh>& type) {
    type.name("MadeMesh").base<Component>().field("shape", &MadeMesh::shape);
}

void MadeMesh::onTemplateLoaded() {
    if (auto* const renderer = getComponent<MeshRenderer>())
        renderer->mesh = shape == Shape::cue ? cueMesh() : cueShadowMesh();
}

Object& buildRoom(Object* parent) {
    Object& room = *createObject("Room", parent);
    addRoom(room);
    return room;
}
