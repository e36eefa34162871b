// What the server is asked about phone numbers and recovery codes.
#pragma once
#include "engine/data/Bytes.h"
#include "engine/data/Instant.h"
#include "game/online/accounts/IdentityCommands.h"

// ---- phone numbers ----

struct PhoneNumberParams {
    static void describe(TypeDescription<PhoneNumberParams>& type);
    std::string phoneNumber;  // with its country code
};

struct StartAccountVerificationResult {
    static void describe(TypeDescription<StartAccountVerificationResult>& type);
    bool success = false;
    Instant expireTime = {};
    std::optional<ServiceException> exception = {};
};
struct StartAccountVerificationCommand
    : ClientCommand<PhoneNumberParams, StartAccountVerificationResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct CompleteAccountVerificationParams {
    static void describe(TypeDescription<CompleteAccountVerificationParams>& type);
    std::string code;
};
struct CompleteAccountVerificationResult {
    static void describe(TypeDescription<CompleteAccountVerificationResult>& type);
    std::optional<ServiceException> exception = {};
    std::optional<std::vector<NetworkIdentity>> networkIdentities = {};
    std::optional<AuthCredentials> updatedAuthCredentials = {};
};
struct CompleteAccountVerificationCommand
    : ClientCommand<CompleteAccountVerificationParams, CompleteAccountVerificationResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct UnverifyAccountResult {
    static void describe(TypeDescription<UnverifyAccountResult>& type);
    bool success = false;
    std::optional<ServiceException> exception = {};
    std::optional<std::vector<NetworkIdentity>> networkIdentities = {};
};
struct UnverifyAccountCommand : ClientCommand<Empty, UnverifyAccountResult, CommandKind::concurrent> {
    using ClientCommand::ClientCommand;
};

struct InitiateSmsAuthResult {
    static void describe(TypeDescription<InitiateSmsAuthResult>& type);
    std::string phoneNumberHash = "";
    Instant expireTime = {};
    std::optional<ServiceException> exception = {};
};
struct InitiateSmsAuthRequest : ServiceRequest<InitiateSmsAuthResult, PhoneNumberParams> {
    static constexpr const char* path = "/api/auth/initiateSmsAuth";
    using ServiceRequest::ServiceRequest;
};

// Its JSON, in base 64, is the token of a sign-in by phone.
struct SmsCodeCredentials {
    static void describe(TypeDescription<SmsCodeCredentials>& type);
    std::optional<std::string> phoneNumberHash;
    std::string code;
};

// ---- recovery codes ----

struct RecoveryCodeRecord {
    static void describe(TypeDescription<RecoveryCodeRecord>& type);
    Bytes recoveryCode;
};
struct GenerateRecoveryCodeCommand : ClientCommand<Empty, RecoveryCodeRecord> {
    using ClientCommand::ClientCommand;
};
struct ConfirmRecoveryCodeCommand : ClientCommand<RecoveryCodeRecord, NetworkIdentitiesResult> {
    using ClientCommand::ClientCommand;
};
