/*
 * Gathers the values that the sign-in and support services are set up with, from the device
 * settings, the deployment, the server's game data and the current user. Each public function
 * fills one setup struct and returns it by value. Nothing is cached here, so a later change, such
 * as a new nickname, shows up only in a struct made after it.
 */
#include "game/flow/login/SignInSetup.h"

#include <unicode/locid.h>

#include "engine/app/Application.h"
#include "engine/data/Culture.h"
#include "engine/device/Device.h"
#include "game/core/text/LocManager.h"
#include "game/flow/ReloadManager.h"
#include "game/online/accounts/networks/Facebook.h"
#include "game/online/accounts/networks/Guest.h"
#include "game/online/accounts/networks/RecoveryCode.h"
#include "game/online/accounts/networks/SmsCode.h"
#include "game/online/assets/AssetManager.h"
#include "game/online/config/ClientVersion.h"
#include "game/online/config/Deployment.h"
#include "game/online/models/GlobalGameData.h"
#include "game/online/models/User.h"

namespace {

std::string supportAddress() {
    const auto data = currentGameData();
    const char* const key = "supportEmailAddr";
    // The game data can be null, so it is tested before its settings are read. Without it, or
    // without the key in it, the address from the device settings is used.
    return data && data->settings.contains(key) ? data->settings.at(key) : device().settings.supportAddress;
}

std::string deviceCountry() {
    icu::UnicodeString english;
    std::string name;
    // The country is named in English whatever the device's language is. A tag such as "de-DE"
    // gives "Germany"; a tag without a region, such as "de", gives an empty name and so "n/a".
    icu::Locale(Culture::device().tag().c_str())
        .getDisplayCountry(icu::Locale::getEnglish(), english)
        .toUTF8String(name);
    return name.empty() ? "n/a" : name;
}

}  // namespace

AuthServiceSetupData gameAuthServiceSetupData() {
    return {.providers = {makeOwner<GoogleAuthProvider>(), makeOwner<FacebookAuthProvider>(),
                          makeOwner<SmsCodeAuthProvider>(), makeOwner<GuestAuthProvider>(),
                          makeOwner<RecoveryCodeAuthProvider>()},
            .oldAuthStateKey = "com.tavrix.corvanepool.AuthState",
            .reloadNextFrame = ReloadManager::reloadNextFrame,
            .isDeveloper = device().settings.developer};
}

GoogleSignInServiceSetupData gameGoogleSignInServiceSetupData() {
    const Settings& settings = device().settings;
    // An empty googleUrl falls back to the URL of the game server.
    return {settings.applicationId, settings.googleClientId, settings.googleClientSecret,
            settings.googleUrl.empty() ? deployment().gameServerURL : settings.googleUrl};
}

ZendServiceSetupData gameZendServiceSetupData() {
    const std::shared_ptr<User> user = currentUser();
    const DeviceFacts& facts = application().facts;
    const std::string additional =
        " \nnickname: " + (user ? user->username : "") + " \ngame version: " + ClientVersion::forPaths() + '.' +
        std::to_string(ClientVersion::buildNumber) + " \ndata: " + std::to_string(AssetManager::getManifestId()) +
        " \nos version: " + facts.system + " \ndevice model: " + facts.deviceModel +
        " \ngameId: CorvanePool \ncountry: " + deviceCountry();
    return {localized("base.appTitle"), user ? user->id : "", supportAddress(), additional};
}
