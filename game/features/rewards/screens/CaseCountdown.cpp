/*
 * Shows the time left until an instant, and lets a large cut in it run down visibly instead of
 * jumping. countTo stores the cut in ahead, onFrame shrinks that to zero, and showTime adds it to
 * the true remainder.
 */
#include "game/features/rewards/screens/CaseCountdown.h"

#include "engine/async/Clock.h"
#include "engine/canvas/Text.h"
#include "engine/types/TypeDescription.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"

static constexpr double longestQuietJumpMinutes = 4, racingPace = 6000;

void CaseCountdown::describe(TypeDescription<CaseCountdown>& type) {
    type.name("CaseCountdown").base<Component>().field("label", &CaseCountdown::label, required);
}

void CaseCountdown::countTo(Instant openTime) {
    // Must come before end is overwritten. The first call gives zero, so nothing races; moving
    // from 60 to 30 minutes gives 30.
    const Duration jump = end.value_or(openTime) - openTime;
    if (jump.totalMinutes() > longestQuietJumpMinutes && isActiveAndEnabled()) ahead = ahead + jump;
    end = openTime;
    showTime();
}

void CaseCountdown::onFrame() {
    // At 6000 seconds a second a cut of 30 minutes is gone in 0.3 seconds; the floor of zero keeps
    // the text from falling below the true time.
    ahead = std::max(Duration::zero(), ahead - Duration::fromSeconds(gameClock().unscaledDeltaTime() * racingPace));
    if (end) showTime();
}

void CaseCountdown::showTime() {
    label->setText(TimeUtilFormatter::timeRemainingFormat(*end + ahead - TimeUtil::now()));
}
