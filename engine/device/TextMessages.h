// Text messages to a phone. A server on this machine leaves them in the player's data folder, which all windows share,
// and the window that waits for one shows it on the sheet.
#pragma once
#include <string>

struct TextMessages {
    // From any thread. The number consists of digits, perhaps after a plus.
    static void send(const std::string& phoneNumber, const std::string& code);
    // Does nothing when none has come: the server may run on another machine.
    static void showLatest(const std::string& phoneNumber);
};
