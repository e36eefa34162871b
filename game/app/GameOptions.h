// What the command line asks for.
#pragma once
#include <cstdint>
#include <string>

struct GameOptions {
    bool isNineBall = false;
    bool isHeadless = false;  // the game plays by itself
    std::uint64_t seed = 1;
    std::string pictureFolder = "";  // empty: no pictures
};
