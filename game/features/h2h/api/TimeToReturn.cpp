/*
 * Adds a line with a running countdown to a message, and leaves the message as it is when there is
 * no deadline or it has passed.
 */
#include "game/features/h2h/api/TimeToReturn.h"

#include <cmath>

#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/h2h/api/H2HServiceApi.h"

std::string withCountdown(std::string text, const char* outcomeKey, std::optional<Instant> end) {
    if (!end || *end <= TimeUtil::now()) return text;
    // Rounded up, so 2.3 seconds left are shown as 3.
    const Duration left = Duration::fromSeconds(std::ceil((*end - TimeUtil::now()).totalSeconds()));
    return text + "\n" + localized(outcomeKey, {{"time", TimeUtilFormatter::timeRemainingFormatMSS(left)}});
}

std::string withTimeToReturn(std::string text) {
    H2HServiceApi* const h2h = ServiceLocator::safeGetService<H2HServiceApi>();
    // Without the service there is no deadline, and withCountdown hands the text back unchanged.
    return withCountdown(std::move(text), "gameplay.lose-by-absence", h2h ? h2h->mustReturnBy() : std::nullopt);
}
