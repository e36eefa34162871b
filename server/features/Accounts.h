// New accounts and their presets, the login, and the little that the client stores about itself.
#pragma once
#include <string>

#include "server/core/Transaction.h"

struct ClientSettings;
struct User;

namespace server {

class Catalogue;

// Each feature may give him a past that fits.
struct PresetApplied {
    User& user;
    std::string name;
};

// Throws, listing those of players.json, for a name that isn't among them.
void checkPreset(const Catalogue& catalogue, const std::string& name);
// Brings a new user as far as the preset says.
void applyPreset(Transaction& tx, User& user, const std::string& name);

struct ClientSettingsChanged {
    User& user;
    const ClientSettings& before;
};

namespace stages {
constexpr const char* tutorial = "tutorialComplete";
constexpr const char* firstMatch = "h2hComplete";
constexpr const char* linkedIdentity = "fbIncentiveGrant";
}  // namespace stages

}  // namespace server
