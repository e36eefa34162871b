// The system's sign-in with an account of its maker. A desktop has no such account: the player is told so and nobody
// signs in, unless a test has given `script` an answer. All answers come in a later frame.
#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/async/Promise.h"

class AccountSignIn {
public:
    struct Script {
        std::optional<std::string> authCode;
        std::string error;
    };
    Script script;
    std::vector<std::string> calls;  // the oldest first

    // The code that the game exchanges for tokens; none when there is no user. A silent sign-in shows nothing.
    Promise<std::optional<std::string>> signIn(const std::string& webClientId, bool silent);
    void signOut() { calls.push_back("sign out"); }
};
