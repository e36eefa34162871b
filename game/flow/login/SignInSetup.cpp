#include "game/flow/login/SignInSetup.h"

#include "game/flow/ReloadManager.h"
#include "game/online/accounts/networks/Guest.h"
#include "game/online/accounts/networks/RecoveryCode.h"
#include "game/online/accounts/networks/SmsCode.h"

AuthServiceSetupData gameAuthServiceSetupData() {
    return {.providers = {makeOwner<SmsCodeAuthProvider>(), makeOwner<GuestAuthProvider>(),
                          makeOwner<RecoveryCodeAuthProvider>()},
            .oldAuthStateKey = "com.tavrix.corvanepool.AuthState",
            .reloadNextFrame = ReloadManager::reloadNextFrame};
}
