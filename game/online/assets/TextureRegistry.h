// Which downloaded pictures lie in a folder, and when each was last used. Uses are saved together, two seconds after
// the first. All work on files runs on workers, one job at a time.
//
// The file, little-endian: an int32 count; for each entry its name behind a length in groups of 7 bits, and its last
// use as int64 Unix ticks; then the time of the last prune.
#pragma once
#include <map>

#include "engine/async/Task.h"
#include "engine/data/Instant.h"

class TextureRegistry : public Owner {
public:
    static constexpr const char* streamedAssetDBFilename = "streamedAssetsDB.dat";
    static constexpr float SAVE_SCHEDULE_DELAY = 2;

    TextureRegistry(std::string assetDataPath, CancellationToken destruction);

    // Reads the file and prunes. False when that failed; what could be read counts.
    Task<bool> initialize(Duration lifetime);
    // These take the names of files in the folder.
    bool contains(const std::string& name) const { return contents.lastUses.contains(name); }
    void update(const std::string& name, bool overwriteRegistryEntry);  // without overwriting: once a run
    void remove(const std::string& name) { contents.lastUses.erase(name); }

    // Deletes every file that isn't listed or wasn't used within that time. True when anything went; it doesn't save.
    Task<bool> pruneAsync(Duration lifetime);
    Task<> deleteAllTextures();

private:
    struct Contents {
        void read(std::string_view file);
        std::string written() const;

        std::map<std::string, Instant> lastUses;
        Instant lastPruned = Instant::fromUnixTicks(0);
    };

    Task<> loadRegistryAsync();
    Task<> saveRegistryAsync();
    Task<bool> pruneAndSave(Duration lifetime, bool loadFirst);
    Task<> scheduleRegistryUpdate(std::string name, Instant accessTime);

    const std::string assetDataPath, dbFilename;
    const CancellationToken destruction;
    const Instant appLoadTime;
    Contents contents;
    bool saveScheduled = false;
};
