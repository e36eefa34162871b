// The services that all of the account's screens talk to.
#pragma once
#include "game/core/startup/ServiceLocator.h"
#include "game/online/accounts/AuthServiceApi.h"
#include "game/online/accounts/SmsCodeServiceApi.h"

inline AuthServiceApi& auth() { return service<AuthServiceApi>(); }
inline SmsCodeServiceApi& sms() { return service<SmsCodeServiceApi>(); }
