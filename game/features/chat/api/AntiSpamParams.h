// A limit of the chat: at most so many messages in so many seconds.
#pragma once
#include "engine/types/Described.h"

struct AntiSpamParams {
    static void describe(TypeDescription<AntiSpamParams>& type);
    int maxAllowed = 0, durationInSecs = 0;
};
