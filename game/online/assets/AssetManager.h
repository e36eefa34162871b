// Gives what the game draws and plays by its path.
#pragma once
#include "engine/base/Log.h"
#include "engine/scene/Resources.h"
#include "game/core/startup/ComponentSingleton.h"

class AssetManager : public ComponentSingleton<AssetManager> {
public:
    // None when there is no such asset, or a broken one.
    template<class T>
    Task<std::shared_ptr<T>> loadAssetAsync(std::string assetPath) {
        return resources().loadAsync<T>(assetPath);
    }
};
