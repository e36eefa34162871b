// Pictures are fetched over https, but for those of the game's own server, which may speak plain HTTP.
#pragma once
#include <string>

std::string securedPictureAddress(std::string url);
