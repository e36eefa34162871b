/*
 * Answers from a cache with a single entry. When that is missing or too old, the loader asks the
 * server, and joinedWithOwn adds this build's own numbers before the cache's promise is settled.
 */
#include "game/online/config/BuildVersionsService.h"

#include "game/online/config/ClientVersion.h"

namespace {

// The server's gitHash and buildNumber don't say whose they are; here they get the server prefix.
BuildVersions joinedWithOwn(const GetBuildVersionsResult& server) {
    return {.clientMajorVersion = std::to_string(ClientVersion::majorVersion),
            .clientMinorVersion = std::to_string(ClientVersion::minorVersion),
            .clientPatchVersion = std::to_string(ClientVersion::patchVersion),
            .clientGitHash = ClientVersion::gitHash(),
            .clientBuildNumber = std::to_string(ClientVersion::buildNumber),
            .serverMajorVersion = server.serverMajorVersion,
            .serverMinorVersion = server.serverMinorVersion,
            .serverGitHash = server.gitHash,
            .serverBuildNumber = server.buildNumber,
            .serverEnvironment = server.serverEnvironment};
}

}  // namespace

BuildVersionsService::BuildVersionsService() {
    cache = CacheBuilder<std::string, BuildVersions>()
                .setMaxTimeToLive(Duration::fromMinutes(5))
                .setValueLoader([this](const std::string&, Promise<BuildVersions> promise) {
                    settle(promise, runCommand(GetBuildVersionsCommand()), &joinedWithOwn);
                })
                .build();
}

// The loader ignores the key; a constant one makes all callers share the entry.
Promise<BuildVersions> BuildVersionsService::getBuildVersions() { return cache->get("versionInfo"); }
