// Joins this build's numbers with the server's, and keeps them for five minutes.
#pragma once
#include "game/core/caches/Cache.h"
#include "game/online/FeatureService.h"
#include "game/online/config/BuildVersionsServiceApi.h"

class BuildVersionsService : public FeatureService, public BuildVersionsServiceApi {
public:
    BuildVersionsService();
    Promise<BuildVersions> getBuildVersions() override;

private:
    std::shared_ptr<ICache<std::string, BuildVersions>> cache;
};
