#include "game/online/accounts/OwnFlags.h"

#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"

bool raiseOwnFlag(const std::string& flag) {
    if (!editableClientSettings().flags.insert(flag)) return false;
    saveClientSettings();
    return true;
}
