// Dates and times in the forms that the server speaks.
#include "engine/data/DateText.h"
#include "engine/types/SpecialType.h"

namespace {

// The parser is a template argument, so each type is bound to its own at compile time. toText is
// chosen by overload, and title() shows the text of a default T as the example.
template<class T, std::optional<T> (*parse)(std::string_view)>
struct DateForm {
    static std::string title() { return "a time such as " + toText(T()); }
    static void read(T& value, JsonReader& in) {
        // Kept because text() moves past the value: after going back, found() can describe the
        // text that was refused. The target is assigned only once parsing has succeeded.
        const std::size_t start = in.position();
        const std::optional<T> parsed = parse(in.text());
        if (!parsed) {
            in.goBackTo(start);
            in.fail("expected " + title() + ", found " + in.found());
        }
        value = *parsed;
    }
    static void write(const T& value, JsonWriter& out) { out.text(toText(value)); }
};

}  // namespace

// Inherits title, read and write, so a further type needs only its parser and an instantiation
// below.
template<>
struct SpecialForm<Instant> : DateForm<Instant, parseInstant> {};
template<>
struct SpecialForm<Duration> : DateForm<Duration, parseDuration> {};
template<>
struct SpecialForm<LocalDate> : DateForm<LocalDate, parseLocalDate> {};
template<>
struct SpecialForm<LocalDateTime> : DateForm<LocalDateTime, parseLocalDateTime> {};
template<>
struct SpecialForm<OffsetDateTime> : DateForm<OffsetDateTime, parseOffsetDateTime> {};
template<>
struct SpecialForm<Period> : DateForm<Period, parsePeriod> {};

template class SpecialType<Instant>;
template class SpecialType<Duration>;
template class SpecialType<LocalDate>;
template class SpecialType<LocalDateTime>;
template class SpecialType<OffsetDateTime>;
template class SpecialType<Period>;
