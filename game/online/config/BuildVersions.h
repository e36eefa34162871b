// The versions of client and server, for the settings and the help screen.
#pragma once
#include "game/online/net/ClientCommand.h"

// Holds the version parts of both sides as text and joins them with dots for display: 1, 4 and 2
// become 1.4.2 for the client, while the server has no patch part. Parts left empty still leave
// their dots.
struct BuildVersions {
    std::string clientVersion() const {
        return clientMajorVersion + '.' + clientMinorVersion + '.' + clientPatchVersion;
    }
    std::string serverVersion() const { return serverMajorVersion + '.' + serverMinorVersion; }

    std::string clientMajorVersion, clientMinorVersion, clientPatchVersion, clientGitHash, clientBuildNumber;
    std::string serverMajorVersion, serverMinorVersion, serverGitHash, serverBuildNumber, serverEnvironment;
};

// Carries the server's half only; the client's parts come from the build itself.
struct GetBuildVersionsResult {
    static void describe(TypeDescription<GetBuildVersionsResult>& type);
    std::string gitHash, buildNumber, serverMajorVersion, serverMinorVersion, serverEnvironment;
};

struct GetBuildVersionsCommand : ClientCommand<Empty, GetBuildVersionsResult, CommandKind::concurrent> {};
