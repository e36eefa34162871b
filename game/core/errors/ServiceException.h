// What the server answers when it refuses a command, and the same as a failure.
#pragma once
#include "engine/base/Exception.h"
#include "engine/types/Described.h"

struct ServiceException {
    std::string message, errorCode, serviceApi;
    static void describe(TypeDescription<ServiceException>& type);
};

class ServiceApiException : public Exception {
public:
    explicit ServiceApiException(const ServiceException& refusal)
        : Exception("ServiceApiException: code=" + refusal.errorCode + " message=" + refusal.message),
          errorCode(refusal.errorCode) {}
    const std::string errorCode;
};
