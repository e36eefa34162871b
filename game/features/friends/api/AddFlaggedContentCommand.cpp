/*
 * Gives the field names of a report and its answer, and the names of the areas that can be
 * reported.
 */
#include "game/features/friends/api/AddFlaggedContentCommand.h"

#include "engine/types/TypeDescription.h"

void FlaggedContentParams::describe(TypeDescription<FlaggedContentParams>& type) {
    type.field("flaggedUserId", &FlaggedContentParams::flaggedUserId)
        .field("reasons", &FlaggedContentParams::reasons)
        .field("notes", &FlaggedContentParams::notes)
        .field("context", &FlaggedContentParams::context);
}

void AddFlaggedContentParams::describe(TypeDescription<AddFlaggedContentParams>& type) {
    // The report sits one level down, as an object under this single field, and not directly in
    // the parameters.
    type.field("flaggedContentParams", &AddFlaggedContentParams::flaggedContentParams);
}

void AddFlaggedContentResult::describe(TypeDescription<AddFlaggedContentResult>& type) {
    type.field("success", &AddFlaggedContentResult::success).field("exception", &AddFlaggedContentResult::exception);
}

void describe(EnumDescription<ReportedArea>& type) {
    using enum ReportedArea;
    // Each name is tied to its enumerator by hand, so a new area needs a line here too.
    type.value("PLAYER_PICTURE", PLAYER_PICTURE)
        .value("PLAYER_NAME", PLAYER_NAME)
        .value("GUILD_PICTURE", GUILD_PICTURE)
        .value("GUILD_NAME", GUILD_NAME)
        .value("CHAT", CHAT);
}
