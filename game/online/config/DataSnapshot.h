// The global game data as it lies on the device: its parts as the server wrote them, each with the server's hash. All
// of it works on any thread.
#pragma once
#include "game/online/config/UpdatedGlobalDataRequest.h"

struct GlobalGameData;

struct DataSnapshot {
    static void describe(TypeDescription<DataSnapshot>& type);

    // An empty one when the file is missing or can't be read.
    static DataSnapshot load(const std::string& file);
    void save(const std::string& file) const;

    // Throws for an answer that isn't whole.
    void merge(UpdatedGlobalDataResult update);
    std::shared_ptr<GlobalGameData> toGameData() const;

    std::map<std::string, RawJson> data;
    std::map<std::string, std::string> shaHashes;
};
