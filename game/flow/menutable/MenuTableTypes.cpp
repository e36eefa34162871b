/*
 * Makes the menu table's four classes known to the type system; a further class needs its own
 * registerType call here.
 */
#include "engine/types/TypeDescription.h"
#include "game/flow/menutable/CustomTablesSceneManager.h"
#include "game/flow/menutable/MenuTableBonuses.h"
#include "game/flow/menutable/TablesBackgroundController.h"
#include "game/flow/menutable/UITableController.h"

void registerMenuTableTypes() {
    registerType<CustomTablesSceneManager>();
    registerType<MenuTableBonuses>();
    registerType<TablesBackgroundController>();
    registerType<UITableController>();
}
