/*
 * Keeps the main menu tile in step with the player's shots, the feature lock and the clock.
 * Nothing is remembered between refreshes: a refresh on loading and one at every periodic ping
 * work everything out anew, which also makes the countdown move. What the player has seen is kept
 * in the client settings, where markSeen writes the run's id and refresh compares it.
 */
#include "game/features/luckyshot/widgets/LuckyShotWidget.h"

#include "engine/canvas/Looks.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/events/PeriodicPing.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/cueschool/api/CueSchoolServiceApi.h"
#include "game/features/cueschool/widgets/FeatureLocks.h"
#include "game/features/luckyshot/api/LuckyShotUserData.h"
#include "game/features/luckyshot/api/TemplatePaths.h"
#include "game/flow/FlowManager.h"
#include "game/online/Current.h"
#include "game/online/models/ClientSettings.h"
#include "game/online/models/User.h"

void LuckyShotWidget::describe(TypeDescription<LuckyShotWidget>& type) {
    type.name("LuckyShotWidget")
        .base<UIView>()
        .field("timerText", &LuckyShotWidget::timerText, required)
        .operation("handleOnButton", &LuckyShotWidget::handleOnButton);
}

void LuckyShotWidget::afterLoad() {
    UIView::afterLoad();
    subscribe<PeriodicPingEvent>([this](const auto&) { refresh(); });
    refresh();
}

void LuckyShotWidget::refresh() {
    const LuckyShotUserData& shots = *currentUser()->luckyShotUserData;
    const bool isLocked = !isFeatureUnlocked(CueSchoolUnlock::LuckyShot);
    const bool hasShot = shots.freeShotsRemaining > 0 || shots.paidShotsRemaining > 0;
    // No entry under the key counts as unseen. An entry with another run's id does too, so a new
    // run brings the mark back without anything being cleared.
    const JsonValue* const lastSeen = currentClientSettings().keyValues.find(luckyShotClientSettings);
    const bool isSeen = lastSeen && *lastSeen == JsonValue(shots.instanceId);
    // Without a shot and without an end time there is nothing to offer or to count down to, so the
    // tile is hidden even if the feature may be displayed.
    object().setActive(service<CueSchoolServiceApi>().canDisplay(CueSchoolUnlock::LuckyShot) &&
                       (hasShot || shots.eventEndTime));

    Looks& looks = *getComponent<Looks>();
    looks.show("locked", isLocked);
    looks.show("ready", !isLocked && hasShot);
    looks.show("unseen", !isLocked && !isSeen);
    // The lock wins over everything else. Unlocked with 1 paid shot, the text is the play text;
    // with no shots and an end 90 seconds away, it is the formatted 90 seconds. The test for an
    // end time guards the dereference below.
    if (isLocked || hasShot || !shots.eventEndTime)
        timerText->setText(localized(isLocked ? "common.locked" : "common.play"));
    else
        timerText->setText(TimeUtilFormatter::timeRemainingFormatHMS(*shots.eventEndTime - TimeUtil::gameTimeNow()));
}

// Being static, it can't redraw a tile; the mark goes at the tile's next refresh.
void LuckyShotWidget::markSeen() {
    editableClientSettings().keyValues.set(luckyShotClientSettings,
                                           JsonValue(currentUser()->luckyShotUserData->instanceId));
    saveClientSettings();
}

void LuckyShotWidget::handleOnButton() {
    // The locked look is only appearance, so the press checks the lock itself and explains it
    // instead of loading the game mode.
    if (!isFeatureUnlocked(CueSchoolUnlock::LuckyShot)) return explainLock(CueSchoolUnlock::LuckyShot).done();
    FlowManager::instance()->loadGameMode(TemplatePaths::LuckyShotGameMode);
}
