/*
 * Sets up one loader for each table and stage on a grid and lets them load side by side. Each load
 * builds its table, applies it and only then joins activeTables, the list that onFrame animates.
 * The order in that list is therefore the order of completion, not that of the grid.
 */
#include "game/table/render/loading/TableVerifier.h"

#include "engine/async/Clock.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"
#include "game/table/render/loading/TableLoader.h"
#include "game/table/render/parts/TableAnimationHandler.h"
#include "game/table/render/reflections/MirrorScript.h"

void VerifiedTableInfo::describe(TypeDescription<VerifiedTableInfo>& type) {
    type.field("folder", &VerifiedTableInfo::folder)
        .field("type", &VerifiedTableInfo::type)
        .field("stages", &VerifiedTableInfo::stages);
}

void TableVerifier::describe(TypeDescription<TableVerifier>& type) {
    type.name("TableVerifier")
        .base<Component>()
        .field("tables", &TableVerifier::tables)
        .field("tableLoaderTemplate", &TableVerifier::tableLoaderTemplate, required);
}

void TableVerifier::loadAllTables() {
    activeTables.clear();
    // The place counts on from table to table: two sets of five stages take places 0 to 4 and 5 to
    // 9.
    for (int place = 0; const VerifiedTableInfo& table : tables) {
        const int stages = table.type == TableLoadMethod::SetOfComponents ? table.stages : 1;
        for (int stage = 0; stage < stages; ++stage)
            loadTable(&instantiateTable(place++), {table.folder, table.type}, stage).forget();
    }
}

TableLoader& TableVerifier::instantiateTable(int idx) {
    constexpr int tablesInARow = 5;
    Object& table = *instantiate(tableLoaderTemplate, &object());
    // Place 7 is column 2 of row 1, so x is 6 and z is 2.
    table.transform().setPosition(
        {static_cast<float>(idx % tablesInARow * 3), 0, static_cast<float>(idx / tablesInARow * 2)});
    return *table.getComponent<TableLoader>();
}

Task<> TableVerifier::loadTable(Ref<TableLoader> loader, TableDescriptor descriptor, int stage) {
    using enum TablePartType;
    co_await loader->initializeTable(descriptor);
    // The loader may be destroyed during a wait, so the reference is tested after each one before
    // it is used again.
    if (!loader) co_return;
    std::vector<Promise<>> parts;
    if (descriptor.loadMethod == TableLoadMethod::SetOfComponents) {
        for (const TablePartType type : {bumper, cornerPocket, sidePocket, frame, felt})
            parts.push_back(loader->setTableComponentIfDifferent(type, stage));
    } else {
        parts.push_back(loader->setSinglePartTableIfDifferent(descriptor.tableFolder));
    }
    co_await all(parts);
    if (!loader) co_return;
    for (MirrorScript* const mirror : loader->object().getComponentsInChildren<MirrorScript>(true)) destroy(mirror);
    co_await loader->applyTableIfChangedAsync();
    if (loader) activeTables.push_back(loader);
}

void TableVerifier::onFrame() {
    if ((tilAnimate -= gameClock().deltaTime()) > 0) return;
    // The wait starts afresh at the full interval; time that ran past zero is not carried over.
    tilAnimate = cSECONDS_BETWEEN_ANIMATIONS;
    for (const Ref<TableLoader>& loader : activeTables) loader->getComponent<TableAnimationHandler>()->runAnimation({});
}
