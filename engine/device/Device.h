// What the machine offers beside picture, sound and input. Without a window nothing reaches the desktop.
#pragma once
#include <map>

#include "engine/device/AccountSignIn.h"
#include "engine/device/Ads.h"
#include "engine/device/Alert.h"
#include "engine/device/AppStore.h"
#include "engine/device/Browser.h"
#include "engine/device/Clipboard.h"
#include "engine/device/ConsentForm.h"
#include "engine/device/KeyStore.h"
#include "engine/device/Notifications.h"
#include "engine/device/OnScreenKeyboard.h"
#include "engine/device/Pickers.h"
#include "engine/device/Reports.h"
#include "engine/device/Settings.h"
#include "engine/device/Sheet.h"
#include "engine/device/SocialNetwork.h"
#include "engine/device/TrackingPrompt.h"

// There is no motor.
struct Vibration {
    void vibrate() { ++count; }
    int count = 0;
};

struct Device {
    // Takes the folder of the player's files. Until then, and without one, all stays in memory.
    void openFolder(std::string folder);
    Analytics& analytics(const std::string& provider);  // writes reports/<provider>.jsonl

    Settings settings;
    Sheet sheet;

    Ads ads;
    AppStore appStore;
    ConsentForm consentForm;
    CrashReports crashReports;
    ExitReasons exitReasons;
    Notifications notifications;
    OnlineCore onlineCore;
    PicturePicker picturePicker;
    ShareSheet shareSheet;
    Vibration vibration;
    WebView webView;

    Alert alert;
    Browser browser;
    Clipboard clipboard;
    OnScreenKeyboard keyboard;
    KeyStore keyStore;
    AccountSignIn accountSignIn;
    SocialNetwork socialNetwork;
    TrackingPrompt tracking;

private:
    std::string folder;
    std::map<std::string, Analytics> analyticsByProvider;
};

// The device of the running application.
Device& device();
