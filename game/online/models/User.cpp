#include "game/online/models/User.h"

#include "engine/types/TypeDescription.h"

void User::describe(TypeDescription<User>& type) {
    type.field("id", &User::id).field("name", &User::name).field("clientSettings", &User::clientSettings);
}
