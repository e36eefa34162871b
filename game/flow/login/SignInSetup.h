// How this game sets up the auth service, its sign-in networks and the mails to its support.
#pragma once
#include "game/online/accounts/AuthService.h"
#include "game/online/accounts/ZendServiceApi.h"
#include "game/online/accounts/networks/Google.h"

AuthServiceSetupData gameAuthServiceSetupData();
GoogleSignInServiceSetupData gameGoogleSignInServiceSetupData();
ZendServiceSetupData gameZendServiceSetupData();
