#include "game/features/cueschool/widgets/FeatureLocks.h"

#include "game/core/text/LocManager.h"
#include "game/features/cueschool/api/CueSchoolLoadData.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/api/TemplatePaths.h"
#include "game/ui/framework/Dialogs.h"

std::string gamesUntilText(CueSchoolUnlock feature) {
    const auto [done, required] = service<CueSchoolServiceApi>().getProgress(feature);
    const int games = std::max(0, required - done);
    return localized(games == 1 ? "cueschool.mode-unlock-one" : "cueschool.mode-unlock",
                     {{"games", std::to_string(games)}});
}

Promise<> explainLock(CueSchoolUnlock feature) {
    return all(runModal(TemplatePaths::CueSchoolFeatureLocked, CueSchoolFeatureLockedLoadData{feature}).toPromise());
}
