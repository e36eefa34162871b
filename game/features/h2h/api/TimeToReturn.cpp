#include "game/features/h2h/api/TimeToReturn.h"

#include <cmath>

#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/LocManager.h"
#include "game/core/time/TimeUtil.h"
#include "game/core/time/TimeUtilFormatter.h"
#include "game/features/h2h/api/H2HServiceApi.h"

std::string withTimeToReturn(std::string text) {
    H2HServiceApi* const h2h = ServiceLocator::safeGetService<H2HServiceApi>();
    const auto end = h2h ? h2h->mustReturnBy() : std::nullopt;
    if (!end || *end <= TimeUtil::now()) return text;
    const Duration left = Duration::fromSeconds(std::ceil((*end - TimeUtil::now()).totalSeconds()));
    return text + "\n" +
           localized("gameplay.lose-by-absence", {{"time", TimeUtilFormatter::timeRemainingFormatMSS(left)}});
}
