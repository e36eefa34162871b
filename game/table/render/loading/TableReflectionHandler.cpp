#include "game/table/render/loading/TableReflectionHandler.h"

#include "engine/base/TypeDescription.h"
#include "engine/graphics/ReflectionProbe.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"

void TableReflectionProbeHandle::describe(TypeDescription<TableReflectionProbeHandle>& type) {
    type.field("root", &TableReflectionProbeHandle::root).field("probe", &TableReflectionProbeHandle::probe);
}
void TableReflectionHandler::describe(TypeDescription<TableReflectionHandler>& type) {
    type.name("TableReflectionHandler")
        .base<Component>()
        .field("tableProbe", &TableReflectionHandler::tableProbe)
        .field("ballProbe", &TableReflectionHandler::ballProbe);
}

void TableReflectionProbeHandle::setReflectionProbe(const ReflectionProbe* source) {
    if (!source || !probe) return;
    probe->texture = source->texture;
    probe->intensity = source->intensity;
}
void TableReflectionProbeHandle::clearReflectionProbe() {
    if (!probe) return;
    probe->texture = nullptr;
    probe->intensity = 0;
}

ReflectionProbe* TableReflectionHandler::tableReflectionProbe() const {
    Object* const found = findObject("Table_Reflection_Probe");
    return found ? found->getComponent<ReflectionProbe>() : nullptr;
}

Task<> TableReflectionHandler::loadReflectionProbes(std::string table) {
    using namespace CustomizationLoadingUtil;
    const PrebakedProbe room = co_await loadPrebakedReflectionProbe(table, TableReflectionType::RoomProbe);
    room ? tableProbe.setReflectionProbe(room.probe) : tableProbe.clearReflectionProbe();
    if (overrideTableReflection()) tableProbe.setReflectionProbe(tableReflectionProbe());

    const PrebakedProbe ball = co_await loadPrebakedReflectionProbe(table, TableReflectionType::BallProbe);
    if (ball || room)
        ballProbe.setReflectionProbe(ball ? ball.probe : room.probe);
    else
        ballProbe.clearReflectionProbe();
}
