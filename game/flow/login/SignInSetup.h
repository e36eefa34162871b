// How this game sets up the auth service and the mails to its support.
#pragma once
#include "game/online/accounts/AuthService.h"
#include "game/online/accounts/ZendServiceApi.h"

AuthServiceSetupData gameAuthServiceSetupData();
