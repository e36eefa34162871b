// What a developer reads who asks a tool for --help, or calls it with fewer words than it needs.
#pragma once
#include <cstdio>
#include <cstdlib>
#include <string_view>

inline void offerHelp(int argc, char** argv, const char* help, int wordsNeeded = 0) {
    const bool isAsked = argc > 1 && argv[1] == std::string_view("--help");
    if (!isAsked && argc > wordsNeeded) return;
    std::fprintf(isAsked ? stdout : stderr, "%s\n", help);
    std::exit(isAsked ? 0 : 1);
}
