// Brings the global game data up to date part by part: the client names the hashes that it holds, the server answers
// with the parts that differ and the names of those that are gone.
#pragma once
#include <map>

#include "engine/types/JsonValue.h"
#include "game/online/net/ServiceRequest.h"

struct DataPart {
    static void describe(TypeDescription<DataPart>& type);
    std::string shaHash;
    RawJson jsonData;
};

struct UpdatedGlobalDataParams {
    static void describe(TypeDescription<UpdatedGlobalDataParams>& type);
    std::map<std::string, std::string> shaHashes;
};

// An answer that lacks one of the two is a failure; empty ones are fine.
struct UpdatedGlobalDataResult {
    static void describe(TypeDescription<UpdatedGlobalDataResult>& type);
    std::optional<std::map<std::string, DataPart>> dataParts;
    std::optional<std::vector<std::string>> invalidKeys;
};

struct UpdatedGlobalDataRequest : ServiceRequest<UpdatedGlobalDataResult, UpdatedGlobalDataParams> {
    static constexpr const char* path = "/api/gameData/updated";
    using ServiceRequest::ServiceRequest;
};
