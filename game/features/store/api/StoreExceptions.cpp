/*
 * Builds the two exceptions of a purchase, turning each error code into its name for the message
 * while keeping the code itself for callers to compare.
 */
#include "game/features/store/api/StoreExceptions.h"

namespace {

// Indexed by the enum's value, so the order must match ErrorCode in the header: ALREADY_VALIDATED
// is 6 and takes the seventh name. A code inserted in one place alone would shift the names after
// it.
constexpr const char* storeCodeNames[] = {"PURCHASES_NOT_AVAILABLE", "FULFILLMENT_PENDING", "FULFILLMENT_INVALID",
                                          "UNABLE_TO_FULFILL",       "INVALID_ITEM",        "BILLING_NOT_INITIALIZED",
                                          "ALREADY_VALIDATED"};
// Bound to PurchaseException::ErrorCode in the same way, from UNKNOWN_ERROR at 0 to USER_CANCELLED
// at 9.
constexpr const char* purchaseCodeNames[] = {
    "UNKNOWN_ERROR",          "NOT_INITIALIZED",  "INVALID_PARAM",   "INVENTORY_REQUEST_FAILED", "OUTSTANDING_REQUEST",
    "MISSING_PURCHASE_CHAIN", "INVALID_PURCHASE", "PURCHASE_FAILED", "PURCHASE_DELAYED",         "USER_CANCELLED"};

}  // namespace

StoreException::StoreException(ErrorCode errorCode, std::exception_ptr inner)
    : Exception(storeCodeNames[static_cast<int>(errorCode)], std::move(inner)), errorCode(errorCode) {}

PurchaseException::PurchaseException(ErrorCode errorCode, std::exception_ptr inner)
    : Exception(purchaseCodeNames[static_cast<int>(errorCode)], std::move(inner)), errorCode(errorCode) {}
