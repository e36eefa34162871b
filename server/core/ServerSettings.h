// What is given to a server.
#pragma once
#include <functional>
#include <optional>
#include <string>

#include "engine/data/Instant.h"

enum class SNID;

namespace server {

Duration timeSinceBoot();

struct ServerSettings {
    std::string contentFolder;      // content/server
    std::string bundleFolder = "";  // packed downloads and their manifest.json, if there are any
    std::string databaseFile = "";  // empty: in memory
    std::function<Instant()> clock = Instant::fromDeviceClock;
    std::function<Duration()> steadyClock = timeSinceBoot;  // goes on as before when somebody sets the other
    Duration later = {};                                    // the server's time is so much ahead of the clock
    std::optional<std::uint64_t> seed = {};
    std::string preset = "new";     // of players.json: what new users start with
    std::string country = "CA";     // in which all its players are; see countries.json
    bool sellsForMoney = true;      // anybody can write the receipts that it takes
    bool servesDevelopers = false;  // who may then change his own account at will
    bool interruptsPlayers = true;  // with alerts and messages of the day; tests of other things do without

    std::optional<Duration> maintenanceAfter = {};  // of its start; until then it is announced

    std::string signingKey = "";  // of the tokens that it hands out
    // Stands for the SMS. Without it nobody learns the code.
    std::function<void(const std::string& phoneNumber, const std::string& code)> sendCode = {};
    // Whose token of an outside network this is. Nobody here can tell, so only tests give it.
    std::function<std::optional<std::string>(SNID network, const std::string& token)> outsideUserOf = {};
};

// With the content of the game and the bundles of this build, and a key for this run.
ServerSettings standardSettings();

}  // namespace server
