/*
 * Turns a refusal by the server into the exception that the rest of the game understands, and
 * finds that exception again inside others. `createFromServiceException` picks the code through
 * `codeFor` and keeps the refusal as the cause, except for a suspension, which has a class of its
 * own. `findIn` goes the other way, down the chain of causes.
 */
#include "game/online/net/RequestException.h"

#include "engine/data/DateText.h"
#include "engine/types/EnumName.h"

namespace {

// Compares by name and only with the codes listed. Any other text becomes `SERVICE_ERROR`, even
// one that names an enumerator: "DISK_FULL" gives `DISK_FULL`, but "SESSION_EXPIRED" gives
// `SERVICE_ERROR`.
RequestErrorCode codeFor(const std::string& serversCode) {
    using enum RequestErrorCode;
    for (const auto code : {INVALID_SESSION_ID, UPGRADE_REQUIRED, VERSION_NOT_SUPPORTED, MAINTENANCE_MODE,
                            USER_SUSPENDED, DISK_FULL, ACCOUNT_DELETED})
        if (serversCode == enumName(code)) return code;
    return SERVICE_ERROR;
}

}  // namespace

RequestException::RequestException(RequestErrorCode errorCode, std::exception_ptr rootException)
    : Exception(enumName(errorCode), std::move(rootException)), errorCode(errorCode) {}

std::exception_ptr RequestException::createFromServiceException(const std::optional<ServiceException>& refusal) {
    if (!refusal) return std::make_exception_ptr(RequestException(RequestErrorCode::SERVICE_ERROR));
    const RequestErrorCode code = codeFor(refusal->errorCode);
    // In this case the server's message is read as the date on which the suspension ends.
    if (code == RequestErrorCode::USER_SUSPENDED)
        return std::make_exception_ptr(UserSuspendedException(parseAnyDate(refusal->message)));
    return std::make_exception_ptr(RequestException(code, std::make_exception_ptr(ServiceApiException(*refusal))));
}

// Goes one cause deeper with each call and gives null once a cause is no `Exception`. For a
// `NonFatalException` around a `RequestException` the second call finds it. The pointer leads into
// the exception, so the failure must be held while it is used.
const RequestException* RequestException::findIn(const std::exception_ptr& failure) {
    if (const auto* const found = failureAs<RequestException>(failure)) return found;
    const auto* const other = failureAs<Exception>(failure);
    return other ? findIn(other->inner()) : nullptr;
}

// `codeFor` compares the server's code with these names, and they are also the messages of the
// exceptions, so changing a string changes which refusals are recognised.
void describe(EnumDescription<RequestErrorCode>& type) {
    using enum RequestErrorCode;
    type.value("UNKNOWN_ERROR", UNKNOWN_ERROR)
        .value("BACKEND_UNAVAILABLE", BACKEND_UNAVAILABLE)
        .value("REQUEST_NOT_PROCESSED", REQUEST_NOT_PROCESSED)
        .value("RESPONSE_NOT_RECEIVED", RESPONSE_NOT_RECEIVED)
        .value("INVALID_SESSION_ID", INVALID_SESSION_ID)
        .value("USER_SUSPENDED", USER_SUSPENDED)
        .value("SERVICE_ERROR", SERVICE_ERROR)
        .value("RESPONSE_HANDLING_ERROR", RESPONSE_HANDLING_ERROR)
        .value("MAINTENANCE_MODE", MAINTENANCE_MODE)
        .value("TOTAL_USER_LIMIT_EXCEEDED", TOTAL_USER_LIMIT_EXCEEDED)
        .value("CONCURRENT_USER_LIMIT_EXCEEDED", CONCURRENT_USER_LIMIT_EXCEEDED)
        .value("UPGRADE_REQUIRED", UPGRADE_REQUIRED)
        .value("VERSION_NOT_SUPPORTED", VERSION_NOT_SUPPORTED)
        .value("SESSION_NOT_FOUND", SESSION_NOT_FOUND)
        .value("SESSION_EXPIRED", SESSION_EXPIRED)
        .value("UNABLE_TO_LOGIN", UNABLE_TO_LOGIN)
        .value("DISK_FULL", DISK_FULL)
        .value("ACCOUNT_DELETED", ACCOUNT_DELETED);
}
