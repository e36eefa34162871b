/*
 * Writes dates, times, durations and periods as text and reads them back. Writing is built from
 * padded() and fraction(). Reading goes through a Reader, which eats its text from the left: a
 * parse function makes one, chains its steps with && so that the first mismatch stops it, and
 * accepts only when nothing is left. A failed step may leave fields half filled, so the parse
 * functions then return none instead of the value. parseAnyDate() shares the Reader but tries
 * several notations, and formatTime() works from a pattern instead.
 */
#include "engine/data/DateText.h"

#include <algorithm>
#include <cctype>
#include <cstdio>
#include <cstdlib>

#include "engine/data/TimeZone.h"

namespace {

// The width is a minimum: 5 in two digits gives "05", while 12345 in four stays whole. A minus
// sign counts as one of the places.
std::string padded(int64_t number, int digits) {
    // Room for the longest 64-bit number, its sign and the closing zero; snprintf cuts a wider
    // padding to fit.
    char text[24];
    std::snprintf(text, sizeof text, "%0*lld", digits, static_cast<long long>(number));
    return text;
}

// ".045" for 45 million nanoseconds, nothing for none.
std::string fraction(int64_t nanoseconds) {
    if (nanoseconds == 0) return "";
    // All nine places are needed first, so that the zeros in front keep their meaning: 45 million
    // becomes ".045000000", and only then do the zeros at the end go.
    std::string text = "." + padded(nanoseconds, 9);
    text.erase(text.find_last_not_of('0') + 1);
    return text;
}

// Reads a text from left to right. Each call tells whether the text went on as asked.
class Reader {
public:
    // Only a view is kept, so the text has to outlive the reader.
    explicit Reader(std::string_view text) : rest(text) {}

    bool atEnd() const { return rest.empty(); }
    // A zero character stands for the end, so callers can compare the next character without
    // asking atEnd() first.
    char next() const { return rest.empty() ? '\0' : rest.front(); }
    // Commas count as spaces, which lets "Tue, 5 March" through. With nothing else left the search
    // gives npos, and min() turns that into the whole rest.
    void skipSpaces() { rest.remove_prefix(std::min(rest.find_first_not_of(" \t,"), rest.size())); }
    // Takes the character only if it comes next and otherwise leaves the text alone, so callers
    // can try one after another.
    bool mark(char c) {
        if (next() != c) return false;
        rest.remove_prefix(1);
        return true;
    }
    // Takes at most maxDigits digits, without a sign. With too few it fails, and both the text and
    // the result stay as they were. Further digits are left for the next step to trip over: in
    // "2024-123" the month takes 12, and the mark after it meets the 3.
    template<class Number>
    bool number(Number& result, size_t minDigits, size_t maxDigits) {
        size_t digits = 0;
        int64_t value = 0;
        while (digits < maxDigits && digits < rest.size() && isDigit(rest[digits]))
            value = value * 10 + rest[digits++] - '0';
        if (digits < minDigits) return false;
        rest.remove_prefix(digits);
        result = static_cast<Number>(value);
        return true;
    }
    // The digits behind a point, if there is one. Digits beyond nanoseconds are dropped.
    template<class Number>
    bool fraction(Number& nanoseconds) {
        // No point at all is a success with zero, but a point must have a digit behind it.
        nanoseconds = 0;
        if (!mark('.')) return true;
        if (!isDigit(next())) return false;
        // The first digit is worth 100 million nanoseconds, each further one a tenth of that:
        // ".045" adds 0, 40 million and 5 million. After nine digits the unit is 0, so the rest
        // are read but add nothing.
        Number unit = 100'000'000;
        for (; isDigit(next()); rest.remove_prefix(1), unit /= 10) nanoseconds += (next() - '0') * unit;
        return true;
    }
    // May be empty, and then nothing has been taken; readAnyDay() uses this to see whether a digit
    // comes first.
    std::string_view word() {
        size_t letters = 0;
        while (letters < rest.size() && std::isalpha(static_cast<unsigned char>(rest[letters]))) ++letters;
        const std::string_view result = rest.substr(0, letters);
        rest.remove_prefix(letters);
        return result;
    }

    // The fields are filled one by one, so the calendar check can only come last.
    bool date(LocalDate& date) {
        return number(date.year, 4, 4) && mark('-') && number(date.month, 2, 2) && mark('-') &&
               number(date.day, 2, 2) && date.isValid();
    }
    // Each part needs its two digits, and the seconds can't be left out. 24:00:00 and a second of
    // 60 are refused.
    bool clock(LocalDateTime& time) {
        return number(time.hour, 2, 2) && mark(':') && number(time.minute, 2, 2) && mark(':') &&
               number(time.second, 2, 2) && fraction(time.nanosecond) && isOnClock(time);
    }
    bool dateTime(LocalDateTime& time) { return date(time.date) && mark('T') && clock(time); }
    // "Z", "+02:00", "+0200" or "+02".
    bool offset(Duration& offset) {
        // The offset keeps the value it came with, so it has to be zero beforehand.
        if (mark('Z') || mark('z')) return true;
        // Looked at before the next line takes the sign away.
        const bool isBehind = next() == '-';
        if (!mark('-') && !mark('+')) return false;
        int hours = 0, minutes = 0;
        if (!number(hours, 2, 2)) return false;
        // A colon or one more digit promises minutes, and then both digits must be there: "+02" is
        // complete, "+02:" and "+021" are not.
        if ((mark(':') || isDigit(next())) && !number(minutes, 2, 2)) return false;
        // The sign covers hours and minutes together: "-02:30" is -150 minutes.
        offset = Duration::fromMinutes((hours * 60 + minutes) * (isBehind ? -1 : 1));
        return hours <= 18 && minutes < 60;
    }

    static bool isDigit(char c) { return c >= '0' && c <= '9'; }
    // Upper limits are enough here, as number() never reads a sign.
    static bool isOnClock(const LocalDateTime& t) { return t.hour < 24 && t.minute < 60 && t.second < 60; }

private:
    std::string_view rest;
};

// The sign comes from the offset itself, not from its hours: half an hour behind has 0 hours,
// which alone would lose the minus of "-00:30".
std::string offsetText(Duration offset) {
    if (offset == Duration()) return "Z";
    const int64_t minutes = std::abs(offset.wholeMinutes());
    return (offset < Duration() ? "-" : "+") + padded(minutes / 60, 2) + ":" + padded(minutes % 60, 2);
}

// In lower case because monthCalled() lowers the word before it compares; the place in the list
// plus one is the month.
constexpr std::string_view monthNames[] = {"jan", "feb", "mar", "apr", "may", "jun",
                                           "jul", "aug", "sep", "oct", "nov", "dec"};

// 1 to 12, from at least three letters of an English name; 0 for any other word.
int monthCalled(std::string_view word) {
    // Only the first three letters count: "March" becomes "mar", at index 2, so month 3. Shorter
    // words match nothing.
    std::string start(word.substr(0, 3));
    for (char& c : start) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    const auto found = std::find(std::begin(monthNames), std::end(monthNames), start);
    return found == std::end(monthNames) ? 0 : static_cast<int>(found - std::begin(monthNames)) + 1;
}

// Compared by the first three letters and with their case, so "Tuesday" fits and "tue" doesn't.
// The weekday is skipped without checking it against the date.
constexpr std::string_view weekdays[] = {"Mon", "Tue", "Wed", "Thu", "Fri", "Sat", "Sun"};

// 2024-03-05, 2024/3/5, 3/5/2024 (the month first), Tue, 5 March 2024, Mar 5, 2024
bool readAnyDay(Reader& in, LocalDate& date) {
    // Empty when the text starts with a digit. After a weekday the next word is read instead: a
    // month in "Tue, Mar 5, 2024", empty in "Tue, 5 March 2024".
    std::string_view word = in.word();
    if (std::find(std::begin(weekdays), std::end(weekdays), word.substr(0, 3)) != std::end(weekdays)) {
        in.skipSpaces();
        word = in.word();
    }
    // A word that is left here must be the month, followed by day and year. For an unknown word
    // the month is 0, and isValid() has to judge it.
    if (!word.empty()) {
        date.month = monthCalled(word);
        in.skipSpaces();
        if (!in.number(date.day, 1, 2)) return false;
        in.skipSpaces();
        return in.number(date.year, 4, 4) && date.isValid();
    }
    // One to four digits, since this may be a year, a month or a day; what follows decides.
    int first = 0;
    if (!in.number(first, 1, 4)) return false;
    const char mark = in.next();
    if (mark == '-' || mark == '/' || mark == '.') {
        int second = 0, third = 0;
        in.mark(mark);
        // The second separator must equal the first, so "2024-3/5" is refused.
        if (!in.number(second, 1, 2) || !in.mark(mark) || !in.number(third, 1, 4)) return false;
        date = LocalDate{first, second, third};
        // A first number up to 31 can't be the year. With slashes the month leads, so 3/5/2024 is
        // 5 March; with dashes or points the day does, so 5.3.2024 is 5 March too.
        if (first <= 31) date = mark == '/' ? LocalDate{third, first, second} : LocalDate{third, second, first};
        // Years need four digits: 3/5/24 would be the year 24 and is refused.
        return date.year >= 1000 && date.isValid();
    }
    // No separator: the first number was the day, and the name of the month follows, as in "5
    // March 2024".
    in.skipSpaces();
    date.month = monthCalled(in.word());
    date.day = first;
    in.skipSpaces();
    return in.number(date.year, 4, 4) && date.isValid();
}

// 14:07, 14:07:09.5, 2 PM, 2:07 pm
bool readAnyClock(Reader& in, LocalDateTime& time) {
    if (!in.number(time.hour, 1, 2)) return false;
    // Remembered because an hour alone is a time only with AM or PM: "2 PM" is one, "14" isn't.
    const bool hasMinutes = in.mark(':');
    if (hasMinutes && !in.number(time.minute, 2, 2)) return false;
    if (hasMinutes && in.mark(':') && !(in.number(time.second, 2, 2) && in.fraction(time.nanosecond))) return false;
    in.skipSpaces();
    // Setting this bit turns an ASCII capital into its small letter. At the end of the text the
    // zero character becomes a space, which is neither half.
    const char half = static_cast<char>(in.next() | 0x20);
    // Another letter or sign stays unread for the caller, such as the zone in "14:07 GMT".
    if (half != 'a' && half != 'p') return hasMinutes && Reader::isOnClock(time);
    if (in.word().size() != 2 || time.hour < 1 || time.hour > 12) return false;
    // The remainder makes 12 into 0 before the half is added: 12 AM is 0, 12 PM is 12 and 2 PM is
    // 14.
    time.hour = time.hour % 12 + (half == 'p' ? 12 : 0);
    return Reader::isOnClock(time);
}

}  // namespace

std::string toText(const LocalDate& date) {
    return padded(date.year, 4) + "-" + padded(date.month, 2) + "-" + padded(date.day, 2);
}

std::string toText(const LocalDateTime& time) {
    return toText(time.date) + "T" + padded(time.hour, 2) + ":" + padded(time.minute, 2) + ":" +
           padded(time.second, 2) + fraction(time.nanosecond);
}

std::string toText(const OffsetDateTime& time) { return toText(time.local) + offsetText(time.offset); }

// Both ends are compared first and get fixed texts; only instants between them are split into
// calendar fields.
std::string toText(Instant instant) {
    // The ends that others have, for whom four digits of a year are the limit.
    if (instant == Instant::latest()) return "9999-12-31T23:59:59.999999999Z";
    if (instant == Instant::earliest()) return "0001-01-01T00:00:00Z";
    return toText(LocalDateTime::at(instant)) + "Z";
}

std::string toText(Duration duration) {
    // The parts of a negative duration are all negative, so the positive one is taken apart and
    // the sign written once. Negating the lowest value gives the longest duration instead of
    // overflowing.
    const Duration d = duration < Duration() ? -duration : duration;
    // Hours aren't wrapped into days: a day and an hour begin with "25:".
    return (duration < Duration() ? "-" : "") + std::to_string(d.wholeHours()) + ":" + padded(d.minutes(), 2) + ":" +
           padded(d.seconds(), 2) + fraction(d.nanoseconds() % 1'000'000'000);
}

std::string toText(const Period& p) {
    std::string text = "P";
    // Parts that are zero are left out.
    const auto add = [&](int64_t count, char unit) {
        if (count != 0) text += std::to_string(count) + unit;
    };
    add(p.years, 'Y');
    add(p.months, 'M');
    add(p.weeks, 'W');
    add(p.days, 'D');
    // Whole seconds among the nanoseconds move over: 1 second and 2,500,000,000 nanoseconds give 3
    // and a rest of 500,000,000, written "3.5S".
    const int64_t seconds = p.seconds + p.nanoseconds / 1'000'000'000, rest = p.nanoseconds % 1'000'000'000;
    // The T tells the two Ms apart: months before it, minutes behind it.
    if (p.hours != 0 || p.minutes != 0 || seconds != 0 || rest != 0) text += 'T';
    add(p.hours, 'H');
    add(p.minutes, 'M');
    // A zero has no sign of its own, so minus half a second needs the "-0" to become "-0.5S".
    if (seconds != 0 || rest != 0)
        text += (seconds == 0 && rest < 0 ? "-0" : std::to_string(seconds)) + fraction(std::abs(rest)) + "S";
    // A lone "P" is no period, and parsePeriod() refuses it, so an empty one is written as zero
    // days.
    return text == "P" ? "P0D" : text;
}

std::optional<LocalDate> parseLocalDate(std::string_view text) {
    Reader in(text);
    LocalDate date;
    // Text behind the date, even a clock time, makes it none.
    if (!in.date(date) || !in.atEnd()) return std::nullopt;
    return date;
}

std::optional<LocalDateTime> parseLocalDateTime(std::string_view text) {
    Reader in(text);
    LocalDateTime time;
    if (!in.dateTime(time) || !in.atEnd()) return std::nullopt;
    return time;
}

std::optional<OffsetDateTime> parseOffsetDateTime(std::string_view text) {
    Reader in(text);
    OffsetDateTime time;
    if (!in.dateTime(time.local) || !in.offset(time.offset) || !in.atEnd()) return std::nullopt;
    return time;
}

std::optional<Instant> parseInstant(std::string_view text) {
    // The offset or Z is required here, since a local time alone doesn't name an instant.
    const std::optional<OffsetDateTime> time = parseOffsetDateTime(text);
    if (!time) return std::nullopt;
    return time->toInstant();
}

std::optional<Duration> parseDuration(std::string_view text) {
    Reader in(text);
    // Only one sign, in front; the parts are read as positive and the sum is negated at the end.
    const bool isNegative = in.mark('-');
    int64_t hours = 0, minutes = 0, seconds = 0, nanoseconds = 0;
    if (!in.number(hours, 1, 9) || !in.mark(':') || !in.number(minutes, 2, 2) || !in.mark(':') ||
        !in.number(seconds, 2, 2) || !in.fraction(nanoseconds) || !in.atEnd() || minutes > 59 || seconds > 59)
        return std::nullopt;
    // The fraction is added as a whole number, because a double holding both could lose the last
    // digits of a long duration. Nine digits of hours fit the sum of seconds, and fromSeconds()
    // stops at the longest duration.
    const Duration length = Duration::fromSeconds(static_cast<double>(hours * 3600 + minutes * 60 + seconds)) +
                            Duration::fromNanoseconds(nanoseconds);
    return isNegative ? -length : length;
}

std::optional<Period> parsePeriod(std::string_view text) {
    Reader in(text);
    Period period;
    if (!in.mark('P') || in.atEnd()) return std::nullopt;
    bool isClock = false;
    // Each turn reads one sign, count and unit. The order of units isn't checked. A unit that
    // comes twice keeps its last count, but those that go into the nanoseconds add up.
    while (!in.atEnd()) {
        // Works once: a second T is left standing and fails as a number, and so does the end of
        // the text right behind a T.
        if (!isClock && in.mark('T')) isClock = true;
        const bool isNegative = in.mark('-');
        int64_t count = 0, nanoseconds = 0;
        // 18 digits always fit 64 bits.
        if (!in.number(count, 1, 18)) return std::nullopt;
        // Asked before fraction() takes the point. Only seconds may have one, so "P1.5D" is
        // refused below.
        const bool hasFraction = in.next() == '.';
        if (!in.fraction(nanoseconds)) return std::nullopt;
        // Both halves turn, so "-0.5S" gives -500,000,000 nanoseconds although its count is 0.
        if (isNegative) count = -count, nanoseconds = -nanoseconds;
        if (isClock && in.mark('S')) {
            period.seconds = count;
            // Added, not set, because the smaller units share this field: "PT1S500s" is 1 second
            // and 500,000,000 nanoseconds.
            period.nanoseconds += nanoseconds;
        } else if (hasFraction) {
            return std::nullopt;
        } else if (isClock && in.mark('H')) {
            period.hours = count;
        } else if (isClock && in.mark('M')) {
            period.minutes = count;
        } else if (isClock && in.mark('s')) {  // the server's own units below a second: milliseconds,
            period.nanoseconds += count * 1'000'000;
        } else if (isClock && in.mark('t')) {  // ticks
            period.nanoseconds += count * 100;
        } else if (isClock && in.mark('n')) {  // and nanoseconds
            period.nanoseconds += count;
        } else if (!isClock && in.mark('Y')) {
            period.years = static_cast<int>(count);
        } else if (!isClock && in.mark('M')) {
            period.months = static_cast<int>(count);
        } else if (!isClock && in.mark('W')) {
            period.weeks = static_cast<int>(count);
        } else if (!isClock && in.mark('D')) {
            period.days = static_cast<int>(count);
        } else {
            return std::nullopt;
        }
    }
    return period;
}

std::optional<Instant> parseAnyDate(std::string_view text) {
    Reader in(text);
    LocalDateTime time;
    in.skipSpaces();
    if (!readAnyDay(in, time.date)) return std::nullopt;
    // Either a T or any run of spaces and commas may separate day and clock.
    if (!in.mark('T')) in.skipSpaces();
    // The clock is optional, but once a digit follows it must be a complete one.
    if (Reader::isDigit(in.next()) && !readAnyClock(in, time)) return std::nullopt;
    in.skipSpaces();
    if (in.atEnd()) return TimeZone::device().toInstant(time);
    Duration offset;
    const char mark = in.next();
    // The offset is still zero, which is what both names mean. Nothing may follow them, so "GMT+1"
    // gives none.
    if (mark == 'G' || mark == 'U') {
        const std::string_view zone = in.word();
        if (zone != "GMT" && zone != "UTC") return std::nullopt;
    } else if (!in.offset(offset)) {
        return std::nullopt;
    }
    in.skipSpaces();
    if (!in.atEnd()) return std::nullopt;
    return time.toInstant(offset);
}

std::string formatTime(const LocalDateTime& time, std::string_view pattern) {
    std::string text;
    // Each turn handles one quoted text or one run of the same letter, whose length is the least
    // number of digits.
    for (size_t i = 0; i < pattern.size();) {
        const char letter = pattern[i];
        if (letter == '\'') {
            // Without a closing quote the text runs to the end of the pattern. Then i goes one
            // past the size, which the loop's condition allows for.
            const size_t end = std::min(pattern.find('\'', i + 1), pattern.size());
            text += pattern.substr(i + 1, end - i - 1);
            i = end + 1;
            continue;
        }
        const size_t end = std::min(pattern.find_first_not_of(letter, i), pattern.size());
        const int length = static_cast<int>(end - i);
        switch (letter) {
            case 'y':
                // Only "yy" shortens the year, 2024 to "24"; any other length writes all of it.
                text += padded(length == 2 ? time.date.year % 100 : time.date.year, length);
                break;
            case 'M':
                // Always a number: "MMM" gives "003" for March, not its name.
                text += padded(time.date.month, length);
                break;
            case 'd':
                text += padded(time.date.day, length);
                break;
            case 'H':
                text += padded(time.hour, length);
                break;
            case 'h':
                // Turns 0 to 23 into 12, 1 to 11 and again: 0 gives 11 + 1 = 12, and 14 gives 25 %
                // 12 + 1 = 2.
                text += padded((time.hour + 11) % 12 + 1, length);
                break;
            case 'm':
                text += padded(time.minute, length);
                break;
            case 's':
                text += padded(time.second, length);
                break;
            case 'f':
                // Padded to nine places and then cut, not rounded: 45,678,900 gives "045" for
                // "fff". More than nine letters still give nine digits.
                text += padded(time.nanosecond, 9).substr(0, end - i);
                break;
            default:
                text += pattern.substr(i, end - i);
        }
        i = end;
    }
    return text;
}
