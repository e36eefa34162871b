// Where the program finds its files. Works on any thread, and without an application.
#pragma once
#include <string>

std::string programFolder();
// "content" beside the program or in a folder above it.
std::string contentFolder();
// The folder of everything that the game keeps for this user of the machine.
std::string userDataFolder();
