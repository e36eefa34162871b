// The game's asset manager: it knows where this build's downloads lie, and turns their failures into the fatal message.
#pragma once
#include "game/online/assets/AssetManager.h"

class GameAssetManager : public AssetManager {
public:
    static GameAssetManager* instance() { return dynamic_cast<GameAssetManager*>(AssetManager::instance()); }

    // True when there is no manifest to play with; the player has then been told.
    static bool throwFailIfManifestInvalid();
    static void handleDLCException(const std::exception_ptr& exception);

    // Ahead of need, with the player's parts. They resolve also when a download fails.
    Promise<> downloadTableIfNeeded(const std::string& tableId) { return downloadTablesIfNeeded({tableId}); }
    Promise<> downloadTablesIfNeeded(const Names& tableIds);

protected:
    void onWake() override;
    void addInitializer() override;
    Routine startupInitializer() override;
};
