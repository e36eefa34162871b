// Makes the visible pieces of a table from its plan, in one of its looks. Templates carry it beside the component of
// the part that they are; `buildTable` makes a whole table at once.
#pragma once
#include <memory>
#include <optional>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"
#include "game/table/render/parts/TablePartType.h"

class Camera;
class Material;
struct TableShape;

// What the pieces are made of: content/looks/ has the looks.
struct TableLook {
    static void describe(TypeDescription<TableLook>& type);
    std::vector<std::shared_ptr<Material>> cloths;  // of cloth and cushions, from level 0 on
    std::vector<std::shared_ptr<Material>> trims;   // of frame and pockets, from level 1 on
    std::shared_ptr<Material> marks, wood, leather, sights, inlay, drop, shadow;
    Color glow = Color::black();  // of the sights; black: they give no light
    std::shared_ptr<Material> sightGlow, inlayGlow;
    bool hasLasers = false, hasGlobes = false;  // over the rails; behind the corner pockets

    // The last one serves all higher levels.
    const std::shared_ptr<Material>& cloth(int level) const;
    std::shared_ptr<Material> trim(int level) const;  // none at level 0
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

private:
    static void tellShadersOfTableSeen(const Camera& camera);
};

// Gives the renderer beside it a mesh that code makes.
class MadeMesh : public Component {
public:
    enum class Shape { cue, cueShadow, floor, walls, ceiling, gull };
    static void describe(TypeDescription<MadeMesh>& type);
    Shape shape = Shape::cue;

protected:
    void onTemplateLoaded() override;
};
void describe(EnumDescription<MadeMesh::Shape>& type);

// 7, 8 or 9 feet long, with its cloth at height 0, without a loader or a lamp. Throws when there is no such look.
Object& buildTable(int feet, const std::string& look = "Arena");
Object& buildRoom();
