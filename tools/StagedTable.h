// A table in its room, for the tools that take pictures of it.
#pragma once
#include "engine/app/Headless.h"
#include "engine/base/Seeds.h"
#include "engine/scene/Scenes.h"
#include "game/table/render/loading/TableLoader.h"

// Takes the road of a match: the scenes of the table and of its room. The parts come with `upgradeTable`. What moves there
// by chance looks the same in every run.
inline void loadTable(Headless& headless, const std::string& name, int feet) {
    repeatSeedsFrom(1);
    for (const std::string& scene : {std::string("TableRenderScene"), name}) {
        const SceneOperation load = scenes().load(scene, SceneMode::additive);
        if (!headless.runUntil([&] { return load.isDone(); }) || !scenes().find(scene))
            throw Exception("there is no scene " + scene);
    }
    const std::string suffix = feet == 7 ? "" : std::to_string(feet) + "Foot";
    headless.runUntil(TableLoader::findTableLoader()->initializeTable({"", name, true, suffix}));
}

// All parts come to that level, or only one, and the others to their first.
inline void upgradeTable(Headless& headless, int level, std::optional<TablePartType> only = {}) {
    TableLoader& loader = *TableLoader::findTableLoader();
    std::vector<Promise<>> parts;
    for (int i = 0; i < TableCustomizationConstants::cNUM_PIECE_TYPES; ++i) {
        const auto type = static_cast<TablePartType>(i);
        parts.push_back(loader.setTableComponentIfDifferent(type, only.value_or(type) == type ? level : 0));
    }
    headless.runUntil(all(parts));
    headless.runUntil(loader.applyTableIfChanged());
    if (!loader.tableIsLoaded()) throw Exception("the table can't be loaded");
}
