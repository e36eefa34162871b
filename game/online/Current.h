// What nearly every feature reads: the player who is logged in, and the global game data. Main thread only.
#pragma once
#include <memory>

struct ClientSettings;
struct GlobalGameData;
struct User;

std::shared_ptr<User> currentUser();                      // none before the login
std::shared_ptr<const GlobalGameData> currentGameData();  // none before it has come
// The user's; without one, those of a table that is played without a server.
const ClientSettings& currentClientSettings();
ClientSettings& editableClientSettings();  // the same, for the switches that change them
void saveClientSettings();                 // sends them to the server, if there is a user
