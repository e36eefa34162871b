/*
 * Gives a player a folder and uses a lock on a file in it to tell whether this process is the one
 * that holds it. Links pass between processes as files, named by time and removed once read.
 */
#include "engine/device/Profile.h"

#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <unistd.h>

#include "engine/base/Exception.h"
#include "engine/data/Files.h"
#include "engine/data/Instant.h"

namespace fs = std::filesystem;

// Without slashes and dots a name can't lead out of the profiles folder.
static const std::string& checked(const std::string& name) {
    if (name.empty() || !std::ranges::all_of(name, [](unsigned char c) { return std::isalnum(c) || c == '-'; }))
        throw Exception("A profile's name consists of letters, digits and -.");
    return name;
}

Profile::Profile(const std::string& dataFolder, const std::string& name)
    : folder(dataFolder + "/profiles/" + checked(name)) {
    std::error_code failure;
    if (fs::create_directories(folder, failure)) fs::permissions(folder, fs::perms::owner_all, failure);
    // O_CLOEXEC keeps programs started by the game from inheriting the descriptor, which would
    // hold the lock after the game has ended.
    if (!failure) lockFile = open((folder + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (lockFile < 0)
        throw Exception("The game can't write to " + folder + "; XDG_DATA_HOME chooses another place for its files.");
    held = flock(lockFile, LOCK_EX | LOCK_NB) == 0;
}

Profile::~Profile() { close(lockFile); }

void Profile::leaveLink(const std::string& link) const {
    const std::string moment = std::to_string(Instant::fromDeviceClock().sinceEpoch().nanoseconds());
    writeFile(folder + "/links/" + moment + ".link", link, FileAccess::ownerOnly);
}

std::vector<std::string> Profile::takeLinks() const {
    std::error_code absent;
    // Collected before any is removed, since removal during the iteration may disturb it. Names
    // are nanoseconds of equal length, so sorting them as text sorts by time.
    std::vector<fs::path> files;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder + "/links", absent))
        if (entry.path().extension() == ".link") files.push_back(entry.path());  // others are still being written
    std::ranges::sort(files);
    std::vector<std::string> links;
    for (const fs::path& file : files) {
        links.push_back(readFile(file));
        fs::remove(file, absent);
    }
    return links;
}
