// What the account modal is opened with. Without a flag it shows the networks of the player's account.
#pragma once

struct AccountManagementSetupData {
    bool gotoLogin = false;               // nobody is signed in: the choices
    bool gotoFBNoLongeSupported = false;  // he has to secure his account with another network
    bool gotoSecureAccount = false;
};
