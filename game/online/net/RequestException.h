// How every failure of the connection, a command or a request reaches the rest of the game. The code chooses what the
// player is told.
#pragma once
#include <optional>

#include "engine/data/Instant.h"
#include "game/core/errors/ServiceException.h"

enum class RequestErrorCode {
    UNKNOWN_ERROR,
    BACKEND_UNAVAILABLE,
    REQUEST_NOT_PROCESSED,
    RESPONSE_NOT_RECEIVED,
    INVALID_SESSION_ID,
    USER_SUSPENDED,
    SERVICE_ERROR,
    RESPONSE_HANDLING_ERROR,
    MAINTENANCE_MODE,
    TOTAL_USER_LIMIT_EXCEEDED,
    CONCURRENT_USER_LIMIT_EXCEEDED,
    UPGRADE_REQUIRED,
    VERSION_NOT_SUPPORTED,
    SESSION_NOT_FOUND,
    SESSION_EXPIRED,
    UNABLE_TO_LOGIN,
    DISK_FULL,  // the server's
    ACCOUNT_DELETED
};
void describe(EnumDescription<RequestErrorCode>& type);

class RequestException : public Exception {
public:
    // The message is the name of the code.
    explicit RequestException(RequestErrorCode errorCode, std::exception_ptr rootException = {});
    explicit RequestException(std::string message) : Exception(std::move(message)) {}

    // A `RequestException` or a `UserSuspendedException`.
    static std::exception_ptr createFromServiceException(const std::optional<ServiceException>& refusal);
    // The failure itself or the first of its causes that is one: a refused command wraps it in a `NonFatalException`.
    static const RequestException* findIn(const std::exception_ptr& failure);

    RequestErrorCode errorCode = RequestErrorCode::UNKNOWN_ERROR;
};

class UserSuspendedException : public RequestException {
public:
    explicit UserSuspendedException(std::optional<Instant> suspendedUntilDT)
        : RequestException(RequestErrorCode::USER_SUSPENDED), suspendedUntilDT(suspendedUntilDT) {}

    std::optional<Instant> suspendedUntilDT;
};

// Any failure as a `RequestException` with the code `UNKNOWN_ERROR`.
inline std::exception_ptr unknownRequestError(std::exception_ptr cause) {
    return std::make_exception_ptr(RequestException(RequestErrorCode::UNKNOWN_ERROR, std::move(cause)));
}
