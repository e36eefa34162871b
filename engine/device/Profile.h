// The folder of one player on this machine. One process holds it at a time; a second one can leave a link for it.
#pragma once
#include <string>
#include <vector>

class Profile {
public:
    // Makes the folder, for its owner alone, and tries to hold it. Throws for a bad name, or when it can't be written.
    Profile(const std::string& dataFolder, const std::string& name);
    ~Profile();
    Profile(const Profile&) = delete;
    Profile& operator=(const Profile&) = delete;

    const std::string folder;
    bool isHeld() const { return held; }  // false: another process has it

    void leaveLink(const std::string& link) const;
    std::vector<std::string> takeLinks() const;  // the oldest first

private:
    int lockFile = -1;
    bool held = false;
};
