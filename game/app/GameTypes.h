#pragma once

// Makes everything of the game known that templates and messages name; one line a folder. Before the first application.
void registerGameTypes();
