/*
 * Names the fields of the request and the answer for the type system, one text each way: the
 * payload goes out and the token comes back.
 */
#include "game/features/store/api/AuthenticateXsollaUserCommand.h"

#include "engine/types/TypeDescription.h"

void AuthenticateXsollaUserParams::describe(TypeDescription<AuthenticateXsollaUserParams>& type) {
    type.field("operationPayload", &AuthenticateXsollaUserParams::operationPayload);
}

void AuthenticateXsollaUserResult::describe(TypeDescription<AuthenticateXsollaUserResult>& type) {
    type.field("token", &AuthenticateXsollaUserResult::token);
}
