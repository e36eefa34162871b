// Checks once, and repairs if need be, the platform under analytics and push messages. All callers share the answers,
// until a reload.
#pragma once
#include <optional>

#include "engine/async/Promise.h"
#include "game/core/startup/ComponentSingleton.h"

class Routine;

class FirebaseInitializerManager : public ComponentSingleton<FirebaseInitializerManager> {
public:
    static Promise<bool> initFirebase();  // gives whether it is available
    static Promise<std::string> requestAndroidDeviceToken(bool isAvailable);
    static Promise<std::string> initFirebaseAndGetDeviceTokenAndroid();

    static std::string getInstallationID();
    static std::string getInstallationToken();

protected:
    void onWake() override;

private:
    Routine startupInitializer();
};
