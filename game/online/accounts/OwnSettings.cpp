/*
 * Gives access to the current user's settings as a reference, so that callers edit them in place
 * and then call saveOwnSettings to pass them to the user service.
 */
#include "game/online/accounts/OwnSettings.h"

#include "game/core/startup/ServiceLocator.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/User.h"

ClientSettings& ownSettings() { return *currentUser()->clientSettings; }

void saveOwnSettings() {
    ServiceLocator::instance()->getService<UserServiceApi>()->updateClientSettings(ownSettings()).done();
}

bool raiseOwnFlag(const std::string& flag) {
    if (!ownSettings().flags.insert(flag)) return false;
    saveOwnSettings();
    return true;
}
