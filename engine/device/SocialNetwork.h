// A social network's kit: its login, its requests for profiles and friends, its invitations. None can be reached from
// a desktop, so the player is told so and each dialog ends as cancelled, unless a test has given `script` an answer.
// All answers come in a later frame.
#pragma once
#include <map>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "engine/async/Promise.h"
#include "engine/data/Instant.h"

struct SocialAccessToken {
    std::string userId, token;
    Instant expiry = {};
};

struct SocialLoginAnswer {
    bool isCancelled = false;
    std::string error = "";
};

struct SocialAnswer {
    std::string json = "", error = "";
};

struct SocialInvitation {
    std::string title, message, data;
    std::vector<std::string> recipients = {};
    std::string filter = "";  // among whom he picks, where there are no recipients
};

struct SocialAppEvent {
    std::string name;
    std::optional<float> valueToSum = {};
    std::map<std::string, std::variant<std::string, int>> parameters = {};
};

class SocialNetwork {
public:
    struct Script {
        bool starts = true;
        std::optional<SocialAccessToken> user;  // who logs in when the dialog opens
        std::string loginError;
        std::map<std::string, std::string> answers;  // JSON by path; all other requests fail
        std::optional<std::string> invited;          // the JSON of the invitation's dialog
    };
    Script script;
    std::vector<std::string> calls;  // dialogs, requests and events, the oldest first

    Promise<> start();
    bool isStarted() const { return started; }

    Promise<SocialLoginAnswer> logIn(const std::vector<std::string>& readPermissions);
    void logOut() { currentToken.reset(); }
    bool isLoggedIn() const { return currentToken.has_value(); }
    std::optional<SocialAccessToken> currentToken;

    Promise<SocialAnswer> get(const std::string& pathWithQuery);
    Promise<std::string> invite(const SocialInvitation& invitation);  // JSON; empty when he cancelled

    void logAppEvent(const SocialAppEvent& event);
    std::optional<bool> advertiserTracking;

private:
    void note(std::string call);

    bool started = false;
};
