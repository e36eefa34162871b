// What a table needs before its scene loads, without the whole start-up of the game.
#pragma once

// Once a run. Managers come in the order in which they use each other.
void createTableServices();
