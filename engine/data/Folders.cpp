/*
 * Finds the program's folder through Linux's /proc, searches upwards from it for the content, and
 * takes the user's folder from the environment.
 */
#include "engine/data/Folders.h"

#include <cstdlib>
#include <filesystem>

namespace fs = std::filesystem;

std::string programFolder() {
    std::error_code unknown;
    // If the link can't be read, the path and so the result are empty.
    return fs::read_symlink("/proc/self/exe", unknown).parent_path();
}

std::string contentFolder() {
    std::error_code unknown;
    // Ends at the root, which has no relative part, or at once for an empty path; then "content"
    // is meant relative to the working directory.
    for (fs::path folder = programFolder(); folder.has_relative_path(); folder = folder.parent_path())
        if (fs::is_directory(folder / "content", unknown)) return folder / "content";
    return "content";
}

std::string userDataFolder() {
    // A variable that is set but empty counts as missing.
    if (const char* const data = std::getenv("XDG_DATA_HOME"); data && *data) return std::string(data) + "/corvane";
    const char* const home = std::getenv("HOME");
    return std::string(home ? home : ".") + "/.local/share/corvane";
}
