/*
 * Looks up and adds flags in the current player's editable settings; a flag that is already there
 * causes no save.
 */
#include "game/online/accounts/OwnFlags.h"

#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"

bool hasOwnFlag(const std::string& flag) { return editableClientSettings().flags.contains(flag); }

bool raiseOwnFlag(const std::string& flag) {
    if (!editableClientSettings().flags.insert(flag)) return false;
    saveClientSettings();
    return true;
}
