// How a computer opponent plays.
#pragma once

struct MatchBotConfig {
    int minimumScore = 0;
};
