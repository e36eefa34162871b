// What secures an account: phone numbers, recovery codes and outside networks, linked and exchanged for tokens.
#pragma once
#include <string>

#include "game/online/accounts/AccountVerificationCode.h"

namespace server {

class Transaction;

AccountVerificationCode verificationStatusOf(Transaction& tx, const std::string& userId);

}  // namespace server
