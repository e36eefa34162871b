/*
 * Builds the address of a picture variant by editing the string alone.
 */
#include "game/features/tournaments/api/TournamentServiceApi.h"

std::string getTournamentImage(const std::string& imageUrl, const std::string& imageSuffix) {
    if (imageUrl.empty()) return {};
    // Searching for the slash too keeps a dot in a folder name from counting as an ending: "a.b/c"
    // with "badge" gives "a.b/c_badge".
    const std::size_t mark = imageUrl.find_last_of("./");
    const bool hasEnding = mark != std::string::npos && imageUrl[mark] == '.';
    return std::string(imageUrl).insert(hasEnding ? mark : imageUrl.size(), '_' + imageSuffix);
}
