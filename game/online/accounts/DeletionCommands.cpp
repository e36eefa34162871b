#include "game/online/accounts/DeletionCommands.h"

#include "engine/types/TypeDescription.h"

void describe(EnumDescription<DeletionState>& type) {
    using enum DeletionState;
    type.value("NONE", NONE).value("PENDING", PENDING).value("DELETED", DELETED);
}

void UserDeletionStatus::describe(TypeDescription<UserDeletionStatus>& type) {
    type.field("state", &UserDeletionStatus::state).field("scheduledTime", &UserDeletionStatus::scheduledTime);
}

void RequestAccountDeletionParams::describe(TypeDescription<RequestAccountDeletionParams>& type) {
    type.field("doDeletion", &RequestAccountDeletionParams::doDeletion);
}

void GetAccountDeletionStatusResult::describe(TypeDescription<GetAccountDeletionStatusResult>& type) {
    type.field("status", &GetAccountDeletionStatusResult::status);
}
