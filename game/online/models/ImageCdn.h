// Where the pictures lie that the server names by a path alone.
#pragma once
#include <string>

namespace ImageCdn {

// Ends with a slash. Set at start-up, on the main thread.
void setBaseUrl(std::string url);
// A whole URL, or an empty text, stays as it is.
std::string urlOf(const std::string& path);

}  // namespace ImageCdn
