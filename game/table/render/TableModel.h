// Makes the visible pieces of a table from its plan, in one of its looks. Templates carry it beside the component of
// the part that they are; `buildTable` makes a whole table at once.
#pragma once
#include <memory>
#include <optional>

#include "engine/scene/Component.h"
#include "game/table/render/parts/TablePartType.h"

class Material;
struct TableShape;

// What the pieces are made of: content/looks/ has the looks.
struct TableLook {
    static void describe(TypeDescription<TableLook>& type);
    std::shared_ptr<Material> cloth, marks, wood, leather, sights, drop;
};

// Stands before that component, which then finds its renderers.
class TableModel : public Component {
public:
    static void describe(TypeDescription<TableModel>& type);
    int feet = 8;
    std::shared_ptr<TableLook> look;
    bool isWhole = false;  // all parts, not only that of the component beside it

protected:
    void onTemplateLoaded() override;
    void onWake() override;
};

// Floor and walls around a table, a little out of focus.
class RoomModel : public Component {
public:
    static void describe(TypeDescription<RoomModel>& type);

protected:
    void onTemplateLoaded() override;
};

// Gives the renderer beside it a mesh that code makes.
class MadeMesh : public Component {
public:
    enum class Shape { cue, cueShadow };
    static void describe(TypeDescription<MadeMesh>& type);
    Shape shape = Shape::cue;

protected:
    void onTemplateLoaded() override;
};
void describe(EnumDescription<MadeMesh::Shape>& type);

// Pocket pieces come out at the origin, facing the table.
void addTablePart(TablePartType type, const TableShape& shape, const TableLook& look, Object& parent);
void addWholeTable(const TableShape& shape, const TableLook& look, Object& parent);

// 7, 8 or 9 feet long, with its cloth at height 0, in the look "walnut" or "black". Throws when there is none.
Object& buildTable(int feet, const std::string& look = "walnut", Object* parent = nullptr);
Object& buildRoom(Object* parent = nullptr);
