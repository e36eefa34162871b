// What the server is asked about the identities that are linked to accounts.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Instant.h"
#include "engine/types/Described.h"
#include "game/core/errors/ServiceException.h"
#include "game/online/accounts/AuthCredentials.h"
#include "game/online/net/ClientCommand.h"
#include "game/online/net/ServiceRequest.h"

struct NetworkIdentitiesResult {
    static void describe(TypeDescription<NetworkIdentitiesResult>& type);
    std::optional<ServiceException> exception;
    std::optional<std::vector<NetworkIdentity>> networkIdentities;
};
struct GetConnectedNetworkIdentitiesCommand : ClientCommand<Empty, NetworkIdentitiesResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct CheckNetworkIdentityParams {
    static void describe(TypeDescription<CheckNetworkIdentityParams>& type);
    SNID networkId{};
    std::string networkUserId;
};
struct CheckNetworkIdentityResult {
    static void describe(TypeDescription<CheckNetworkIdentityResult>& type);
    bool available = false;  // no account has it
};
struct CheckNetworkIdentityRequest : ServiceRequest<CheckNetworkIdentityResult, CheckNetworkIdentityParams> {
    static constexpr const char* path = "/api/auth/checkNetworkIdentity";
    using ServiceRequest::ServiceRequest;
};
struct CheckNetworkIdentityCommand
    : ClientCommand<CheckNetworkIdentityParams, CheckNetworkIdentityResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct ConnectToNetworkParams {
    static void describe(TypeDescription<ConnectToNetworkParams>& type);
    AuthCredentials connectCredentials;
};
struct ConnectToNetworkCommand
    : ClientCommand<ConnectToNetworkParams, NetworkIdentitiesResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct DisconnectFromNetworkParams {
    static void describe(TypeDescription<DisconnectFromNetworkParams>& type);
    SNID networkId{};
};
struct DisconnectFromNetworkCommand
    : ClientCommand<DisconnectFromNetworkParams, NetworkIdentitiesResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct NetworkCredentialsParams {
    static void describe(TypeDescription<NetworkCredentialsParams>& type);
    AuthCredentials networkCredentials;
};
struct FreeNetworkIdentityResult {
    static void describe(TypeDescription<FreeNetworkIdentityResult>& type);
    std::optional<ServiceException> exception;
};
struct FreeNetworkIdentityCommand
    : ClientCommand<NetworkCredentialsParams, FreeNetworkIdentityResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct GetUserIdForCredentialsResult {
    static void describe(TypeDescription<GetUserIdForCredentialsResult>& type);
    std::string userId;
};
struct GetUserIdForCredentialsCommand
    : ClientCommand<NetworkCredentialsParams, GetUserIdForCredentialsResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct FacebookAuthTokenResult {
    static void describe(TypeDescription<FacebookAuthTokenResult>& type);
    std::string extendedToken;
    Instant expires;
};
struct GetFacebookAuthTokenCommand : ClientCommand<Empty, FacebookAuthTokenResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct UpgradeTokenRequest : ServiceRequest<AuthCredentials, AuthCredentials> {
    static constexpr const char* path = "/api/auth/upgradeToken";
    using ServiceRequest::ServiceRequest;
};
struct GenerateTestJwtRequest : ServiceRequest<AuthCredentials, NetworkIdentity> {
    static constexpr const char* path = "/api/auth/generateTestJwt";
    using ServiceRequest::ServiceRequest;
};
