/*
 * Rewrites an address by looking at its beginning alone.
 */
#include "game/online/assets/PictureAddress.h"

#include "game/online/config/Deployment.h"

std::string securedPictureAddress(std::string url) {
    // The slash keeps longer host names with the same beginning from matching.
    const bool isOwnServer = url.starts_with(deployment().gameServerURL + '/');
    return url.starts_with("http:") && !isOwnServer ? url.insert(4, "s") : url;
}
