// The layouts that the editor offers: the files of one folder, and those of the campaign that have no file yet. A
// file there stands in for the campaign's layout of its name from the server's next start.
#pragma once
#include <string>
#include <vector>

#include "engine/async/Task.h"
#include "game/online/models/GameLayout.h"

class LayoutFiles {
public:
    explicit LayoutFiles(std::string folder) : folder(std::move(folder)) {}
    static std::string usualFolder();
    // Letters, digits, "_", "-" and blanks only, so that no name leads out of the folder.
    static bool isValidName(const std::string& name);

    std::vector<std::string> names() const;
    // Both throw for a name that isn't valid; the first also for a layout that is missing or has no cue ball.
    Task<GameLayout> read(const std::string& name) const;
    void write(const GameLayout& layout) const;

private:
    std::string pathOf(const std::string& name) const;
    std::string folder;
};
