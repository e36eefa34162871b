// The versions that the settings and the help screen show. The client's alone are in `ClientVersion`.
#pragma once
#include "engine/async/Promise.h"
#include "game/online/config/BuildVersions.h"

class BuildVersionsServiceApi {
public:
    virtual ~BuildVersionsServiceApi() = default;
    virtual Promise<BuildVersions> getBuildVersions() = 0;
};
