/*
 * Joins a headless application with a table and runs it until no shot is in progress.
 */
#pragma once
#include "tests/game/table/physics/TableScene.h"
#include "tests/support/HeadlessTest.h"

/* HeadlessTest is the first base, so it is built before TableScene instantiates the table. */
class TableTest : public HeadlessTest, protected TableScene {
protected:
    bool runUntilTheBallsRest() {
        headless.finishWorkers();
        return headless.runUntil([&] { return !table->anyShotInProgress(); }, 3000);
    }
};
