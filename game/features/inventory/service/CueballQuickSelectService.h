// Takes the rules of quick select from sideband data into the user's record.
#pragma once
#include "game/features/inventory/api/CueballQuickSelectServiceApi.h"
#include "game/online/FeatureService.h"

class CueballQuickSelectService : public FeatureService, public CueballQuickSelectServiceApi {
public:
    CueballQuickSelectService();
};
