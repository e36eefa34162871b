/*
 * Formats the build's constants as text: dotted for headers, and with minor and patch padded to
 * two digits for paths.
 */
#include "game/online/config/ClientVersion.h"

#include "engine/data/NumberText.h"

std::string ClientVersion::forHeaders() {
    return formatText("{0}.{1}.{2}.{3}", majorVersion, minorVersion, patchVersion, buildNumber);
}

std::string ClientVersion::forPaths() {
    return formatText("{0}.{1:D2}.{2:D2}", majorVersion, minorVersion, patchVersion);
}

std::string ClientVersion::gitHash() { return SOURCE_REVISION; }
