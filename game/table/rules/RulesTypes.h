#pragma once

// Makes the states and players of matches known to JSON.
void registerTableRulesTypes();
