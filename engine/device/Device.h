// What the machine offers beside picture, sound and input. Without a window nothing reaches the desktop.
#pragma once
#include "engine/device/AccountSignIn.h"
#include "engine/device/Alert.h"
#include "engine/device/Browser.h"
#include "engine/device/Clipboard.h"
#include "engine/device/KeyStore.h"
#include "engine/device/OnScreenKeyboard.h"
#include "engine/device/SocialNetwork.h"
#include "engine/device/TrackingPrompt.h"

struct Device {
    Alert alert;
    Browser browser;
    Clipboard clipboard;
    OnScreenKeyboard keyboard;
    KeyStore keyStore;
    AccountSignIn accountSignIn;
    SocialNetwork socialNetwork;
    TrackingPrompt tracking;
};

// That of the running application.
Device& device();
