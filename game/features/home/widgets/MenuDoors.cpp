/*
 * Stands between a menu button and the feature behind it: a path is opened only if its template
 * loads and has a UIView at its root. The three openers share that one check, and it shows the
 * toast itself, so a caller that gets false need not tell the player anything more. The rest words
 * the locks of the cue school, from the progress that its service reports.
 */
#include "game/features/home/widgets/MenuDoors.h"

#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "game/core/text/LocManager.h"
#include "game/features/cueschool/api/CueSchoolLoadData.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/flow/FlowManager.h"
#include "game/ui/framework/Dialogs.h"
#include "game/ui/framework/views/UIView.h"

namespace MenuDoors {

bool exists(const std::string& path) {
    // Each call overwrites this, so one template is held at most, and asking for a path that isn't
    // there lets go of the one before.
    static PerRun<std::shared_ptr<Template>> lastLookedAt;  // stays loaded for the layer that opens it next
    *lastLookedAt = resources().exists<Template>(path) ? resources().load<Template>(path) : nullptr;
    // A template that loads but has no UIView at its root counts as missing too.
    return *lastLookedAt && (*lastLookedAt)->root().getComponent<UIView>();
}

bool isOpenOrTell(const std::string& path) {
    if (exists(path)) return true;
    showToast("home.not-open");
    return false;
}

bool toScreen(const std::string& path, Box data) {
    if (!isOpenOrTell(path)) return false;
    openScreen(path, std::move(data));
    return true;
}

bool toModal(const std::string& path, Box data) {
    if (!isOpenOrTell(path)) return false;
    openModal(path, std::move(data));
    return true;
}

bool toHub(const std::string& path) {
    if (!isOpenOrTell(path)) return false;
    // Nothing here waits for the load: true means that it was started, not that the screen is up.
    FlowManager::instance()->loadFrontEndScreen(path).done();
    return true;
}

std::string gamesUntilText(CueSchoolUnlock feature) {
    const auto [done, required] = service<CueSchoolServiceApi>().getProgress(feature);
    // With 3 of 5 games done this gives 2; with 7 of 5 it gives 0 instead of -2. Zero takes the
    // plural text, as only 1 has its own.
    const int games = std::max(0, required - done);
    return localized(games == 1 ? "cueschool.mode-unlock-one" : "cueschool.mode-unlock",
                     {{"games", std::to_string(games)}});
}

Promise<> explainLock(CueSchoolUnlock feature) {
    return all(runModal(TemplatePaths::CueSchoolFeatureLocked, CueSchoolFeatureLockedLoadData{feature}).toPromise());
}

}  // namespace MenuDoors
