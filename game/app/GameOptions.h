// What the command line asks for.
#pragma once
#include <cstdint>
#include <optional>
#include <string>

struct GameOptions {
    std::string profile = "default";
    std::string link = "";

    bool opensEditor = false;  // of layouts, once the game has started
    bool isTableOnly = false;  // a game without a server
    bool isNineBall = false, isFastBreak = false;
    std::string room = "Arena";
    std::optional<int> computerStrength = {};  // of the second player
    bool isHeadless = false;                   // the game plays by itself
    std::uint64_t seed = 1;
    std::string pictureFolder = "";  // empty: no pictures
    std::string soundFile = "";      // empty: no recording
};
