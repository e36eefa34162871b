/*
 * Binds the members of the layout commands' parameters and results to the field names they have in
 * JSON. The three functions are independent; a member that is added to a struct needs its own line
 * here.
 */
#include "game/online/accounts/LayoutCommands.h"

#include "engine/types/TypeDescription.h"

void GetGameLayoutParams::describe(TypeDescription<GetGameLayoutParams>& type) {
    type.field("gameLayoutName", &GetGameLayoutParams::gameLayoutName);
}

void GetGameLayoutResult::describe(TypeDescription<GetGameLayoutResult>& type) {
    type.field("gameLayout", &GetGameLayoutResult::gameLayout);
}

void GetAllFastPlayGameLayoutNamesResult::describe(TypeDescription<GetAllFastPlayGameLayoutNamesResult>& type) {
    type.field("fastPlayGameLayoutNames", &GetAllFastPlayGameLayoutNamesResult::fastPlayGameLayoutNames);
}
