/*
 * Decides which of two cue hints is due, shows it, and records it as seen once it has served.
 * Showing first checks the local state, then waits for the user's summary, and only then fills in
 * the text and raises onShow. The number of the visit ties the late steps together: setAsCompleted
 * begins a new one, so an answer or a timer from before does nothing. The id and the time of the
 * shown hint are kept for setAsCompleted to judge.
 */
#include "game/features/inventory/widgets/UpgradeCueToolTip.h"

#include "engine/canvas/Text.h"
#include "engine/motion/Tween.h"
#include "engine/types/TypeDescription.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/features/campaign/api/CampaignUserData.h"
#include "game/features/inventory/api/Equipment.h"
#include "game/features/tutorial/api/PoolFTUEManager.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/UserServiceApi.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/RecordHelpers.h"
#include "game/online/models/User.h"
#include "game/online/models/UserSummary.h"

namespace {

bool wasSeen(const std::string& id) { return holds(currentClientSettings().shownToolTips, id); }

// Empty for none.
std::string dueHint() {
    if (!PoolFTUEManager::isTutorialFinished() || equippedBag().selectedCueId != STARTER_CUE_ID) return {};
    // The first owned cue in the list that isn't the starter decides alone; later ones aren't
    // looked at.
    for (const auto& row : listedCues()) {
        const auto cue = ownedCue(row->cueId);
        if (!cue || cue->cueId == STARTER_CUE_ID) continue;
        if (cue->isUpgradeAvailable() && !wasSeen(UpgradeCueToolTip::upgradeToolTipId))
            return UpgradeCueToolTip::upgradeToolTipId;
        // Also reached when an upgrade is available but its hint was seen, so the plain hint can
        // still follow.
        return wasSeen(UpgradeCueToolTip::toolTipId) ? "" : UpgradeCueToolTip::toolTipId;
    }
    return {};
}

bool hasPlayedGame(const UserSummary& summary) {
    // One of these is enough: two eight-ball games, one battle attempt or two unlocked challenges.
    const auto* const eightBall = summary.tourStats.find(TourType::eightball);
    return (eightBall && eightBall->h2hGamePlayed >= 2) || summary.battleAttempts >= 1 ||
           currentUser()->campaignUserData->unlockedChallenges.size() >= 2;
}

}  // namespace

void UpgradeCueToolTip::describe(TypeDescription<UpgradeCueToolTip>& type) {
    type.name("UpgradeCueToolTip")
        .base<Component>()
        .field("text", &UpgradeCueToolTip::text, required)
        .field("onShow", &UpgradeCueToolTip::onShow)
        .field("onHide", &UpgradeCueToolTip::onHide)
        .operation("show", &UpgradeCueToolTip::show)
        .operation("setAsCompleted", &UpgradeCueToolTip::setAsCompleted);
}

Task<> UpgradeCueToolTip::showIfDue() {
    const std::string hint = dueHint();
    if (hint.empty()) co_return onHide.raise();
    const int thisVisit = visit.begin();
    const auto summary = co_await service<UserServiceApi>().getUserSummary(currentUser()->id);
    // The wait may outlast the component, so isAlive comes before its members are touched.
    if (!isAlive() || !visit.is(thisVisit) || !summary || !hasPlayedGame(*summary)) co_return;
    shownId = hint;
    tooltipActiveTimestamp = TimeUtil::now();
    text->setText(localized(hint == toolTipId ? "tooltip.upgrade-cue-description" : "tooltip.cue-upgrade-available"));
    onShow.raise();
    delayedCall(*this, displaySeconds, [this, thisVisit] {
        // Hiding leaves shownId in place, so a hint that ran its full time can still be recorded
        // later.
        if (visit.is(thisVisit)) onHide.raise();
    });
}

void UpgradeCueToolTip::setAsCompleted(bool onInventoryScreen) {
    visit.begin();
    onHide.raise();
    // Taking the id out keeps a second call from recording the same hint again.
    const std::string id = std::exchange(shownId, "");
    const bool hadTime =
        TimeUtil::now() - tooltipActiveTimestamp >= Duration::fromSeconds(tooltipMinScreenLifetimeInSeconds);
    // Away from the inventory, a hint completed after 3 seconds isn't recorded and may come again;
    // from 4 seconds on it counts. On the inventory screen the time doesn't matter.
    if (id.empty() || wasSeen(id) || !(onInventoryScreen || hadTime)) return;
    if (onInventoryScreen) FlowManager::instance()->loadHyperlink("cues").done();  // rather than to the cue balls
    editableClientSettings().shownToolTips.push_back(id);
    saveClientSettings();
}
