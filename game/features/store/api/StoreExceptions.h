// Why a purchase failed: at our own store, or at the platform's. The message of both is the name of the code.
#pragma once
#include "engine/base/Exception.h"

class StoreException : public Exception {
public:
    enum class ErrorCode {
        PURCHASES_NOT_AVAILABLE,
        FULFILLMENT_PENDING,
        FULFILLMENT_INVALID,
        UNABLE_TO_FULFILL,
        INVALID_ITEM,
        BILLING_NOT_INITIALIZED,
        ALREADY_VALIDATED
    };
    explicit StoreException(ErrorCode errorCode, std::exception_ptr inner = {});
    const ErrorCode errorCode;
};

class PurchaseException : public Exception {
public:
    enum class ErrorCode {
        UNKNOWN_ERROR,
        NOT_INITIALIZED,
        INVALID_PARAM,
        INVENTORY_REQUEST_FAILED,
        OUTSTANDING_REQUEST,
        MISSING_PURCHASE_CHAIN,
        INVALID_PURCHASE,
        PURCHASE_FAILED,
        PURCHASE_DELAYED,
        USER_CANCELLED
    };
    explicit PurchaseException(ErrorCode errorCode, std::exception_ptr inner = {});
    const ErrorCode errorCode;
};
