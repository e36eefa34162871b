// The one popup for a purchase that has failed.
#pragma once
#include <exception>

// Without a failure, for one that couldn't even begin. Nothing shows after a cancel, or beside a fatal message.
void showPurchaseError(const std::exception_ptr& failure = {});
