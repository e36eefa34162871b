// What can be set without building the game anew. Later wins: content/settings.json, the user's own file, `--set`.
// A test starts with the defaults below and sets what it needs.
#pragma once
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/types/Described.h"

struct Settings {
    static void describe(TypeDescription<Settings>& type);

    std::string server;  // empty: the local one
    // Empty: below the server.
    std::string runtimeConfigUrl, manifestsUrl, downloadsUrl, picturesUrl, uploadedPicturesUrl, siteUrl;
    std::string googleUrl;

    std::string applicationId = "com.tavrix.corvanepool", supportAddress = "support@corvane.invalid";
    std::string googleClientId = "local", oneSignalAppId = "local";
    std::string rewardedAdUnitId = "local", interstitialAdUnitId = "local";
    std::string mixpanelToken = "local", adjustAppToken = "local", adjustAppTokenIOS = "local", crashKey = "local";
    OrderedMap<std::string, std::string> adjustEventTokens;  // by the event's type, whose name serves where it has none

    std::string googleClientSecret;  // only from the user's file: command lines can be read by other users
    std::string debugPassword;       // empty: the debug lock refuses every entry
    bool developer = false;          // commands, shortcuts and screens for developers
    bool askConsent = false, askTracking = false;

    // A file that isn't there is passed over. Throws for an unknown name, and lists the known ones.
    static Settings read(const std::string& gameFile, const std::string& userFile,
                         const std::vector<std::string>& assignments);
    static std::string userFile();
};
