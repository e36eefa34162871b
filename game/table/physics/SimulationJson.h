// The JSON form of the simulation's records, which can't describe themselves in their own, pure folders.
#pragma once

// Lets the tables in content/table/ be loaded as resources.
void addTableFileLoader();
