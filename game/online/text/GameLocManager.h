// The texts of the whole client: it asks the server for newer ones at each login and each change of language.
#pragma once
#include "engine/async/Promise.h"
#include "game/core/text/LocManager.h"

class GameLocManager : public LocManager {
public:
    static GameLocManager* instance() { return dynamic_cast<GameLocManager*>(LocManager::instance()); }

    // Both resolve when the server has answered or failed to; the table that is there serves meanwhile.
    Promise<> setLanguage(const std::string& code);
    Promise<> startLocDataSubscription();

protected:
    void onWake() override;
    void onStartupComplete() override;
};
