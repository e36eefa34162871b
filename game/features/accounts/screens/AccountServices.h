// The services that all of the account's screens talk to.
#pragma once
#include "game/core/startup/ServiceLocator.h"
#include "game/online/accounts/AuthServiceApi.h"
#include "game/online/accounts/SmsCodeServiceApi.h"

inline AuthServiceApi& auth() { return *ServiceLocator::instance()->getService<AuthServiceApi>(); }
inline SmsCodeServiceApi& sms() { return *ServiceLocator::instance()->getService<SmsCodeServiceApi>(); }
