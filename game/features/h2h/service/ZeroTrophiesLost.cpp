/*
 * Builds the rule from two remote values, a flag and a JSON text with two dates, either of which
 * is enough to put it into effect.
 */
#include "game/features/h2h/service/ZeroTrophiesLost.h"

#include "engine/data/DateText.h"
#include "engine/types/Json.h"
#include "engine/types/TypeDescription.h"
#include "game/online/config/VantelServiceApi.h"

namespace {

struct ScheduleText {
    static void describe(TypeDescription<ScheduleText>& type) {
        type.field("start", &ScheduleText::start).field("end", &ScheduleText::end);
    }
    std::string start, end;
};

}  // namespace

ZeroTrophiesLost ZeroTrophiesLost::from(const VantelUpdatedEvent& configs) {
    ZeroTrophiesLost rule;
    rule.always = configs["zeroTrophiesLost"].boolVal;
    const auto text = tryFromJson<ScheduleText>(configs["zeroTrophiesLostSchedule"].stringVal).value_or(ScheduleText());
    const std::optional<Instant> start = parseAnyDate(text.start), end = parseAnyDate(text.end);
    // One date alone makes no window. If the end lies before the start, the window is kept but no
    // moment falls within it.
    if (start && end) rule.window = Window{*start, *end};
    return rule;
}
