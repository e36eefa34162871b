#include "engine/data/Culture.h"

#include <atomic>
#include <map>
#include <mutex>
#include <unicode/coll.h>
#include <unicode/dcfmtsym.h>
#include <unicode/decimfmt.h>
#include <unicode/dtptngen.h>
#include <unicode/smpdtfmt.h>

#include "engine/data/LocalDate.h"

namespace {

icu::UnicodeString wide(std::string_view text) {
    return icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), static_cast<int32_t>(text.size())));
}

std::string narrow(const icu::UnicodeString& text) {
    std::string result;
    return text.toUTF8String(result);
}

icu::Locale localeFor(std::string_view tag) {
    UErrorCode error = U_ZERO_ERROR;
    return icu::Locale::forLanguageTag(icu::StringPiece(tag.data(), static_cast<int32_t>(tag.size())), error);
}

// Digits stay the western ones in every language: counters read back what they show.
Culture::Numbers numbersOf(const icu::Locale& language) {
    UErrorCode error = U_ZERO_ERROR;
    icu::Locale locale = language;
    locale.setKeywordValue("numbers", "latn", error);
    const std::unique_ptr<icu::NumberFormat> plain(icu::NumberFormat::createInstance(locale, error));
    const std::unique_ptr<icu::NumberFormat> percent(icu::NumberFormat::createPercentInstance(locale, error));
    const auto* decimal = dynamic_cast<const icu::DecimalFormat*>(plain.get());
    const auto* percentDecimal = dynamic_cast<const icu::DecimalFormat*>(percent.get());
    if (U_FAILURE(error) || !decimal || !percentDecimal) return {};

    const icu::DecimalFormatSymbols& symbols = *decimal->getDecimalFormatSymbols();
    Culture::Numbers numbers;
    numbers.decimalPoint = narrow(symbols.getConstSymbol(icu::DecimalFormatSymbols::kDecimalSeparatorSymbol));
    numbers.groupSeparator = narrow(symbols.getConstSymbol(icu::DecimalFormatSymbols::kGroupingSeparatorSymbol));
    numbers.minus = narrow(symbols.getConstSymbol(icu::DecimalFormatSymbols::kMinusSignSymbol));
    icu::UnicodeString affix;
    numbers.percentPrefix = narrow(percentDecimal->getPositivePrefix(affix));
    numbers.percentSuffix = narrow(percentDecimal->getPositiveSuffix(affix));
    if (decimal->getGroupingSize() > 0) numbers.lastGroup = decimal->getGroupingSize();
    const int others = decimal->getSecondaryGroupingSize();
    numbers.otherGroups = others > 0 ? others : numbers.lastGroup;
    return numbers;
}

std::atomic<const Culture*> chosen = nullptr;

}  // namespace

struct Culture::Tools {
    icu::Locale locale;
    std::unique_ptr<icu::Collator> collator;
    std::unique_ptr<icu::SimpleDateFormat> shortDates;
    std::mutex datesInUse;  // a date format keeps a calendar that it writes to

    explicit Tools(const icu::Locale& locale) : locale(locale) {
        UErrorCode error = U_ZERO_ERROR;
        collator.reset(icu::Collator::createInstance(locale, error));
        const std::unique_ptr<icu::DateTimePatternGenerator> patterns(
            icu::DateTimePatternGenerator::createInstance(locale, error));
        if (U_FAILURE(error)) return;
        shortDates = std::make_unique<icu::SimpleDateFormat>(patterns->getBestPattern("yMd", error), locale, error);
        shortDates->adoptTimeZone(icu::TimeZone::getGMT()->clone());
    }
};

Culture::Culture(std::string_view tag)
    : name(tag), tools(std::make_unique<Tools>(tag.empty() ? icu::Locale::getRoot() : localeFor(tag))) {
    if (!tag.empty()) numberForms = numbersOf(tools->locale);
}

Culture::~Culture() = default;

const Culture& Culture::invariant() {
    static const Culture culture("");
    return culture;
}

const Culture& Culture::device() {
    static const Culture& culture = []() -> const Culture& {
        const icu::Locale& locale = icu::Locale::getDefault();
        if (std::string_view(locale.getVariant()) == "POSIX") return find("en-US");  // a computer without a language
        UErrorCode error = U_ZERO_ERROR;
        return find(locale.toLanguageTag<std::string>(error));
    }();
    return culture;
}

const Culture& Culture::current() {
    const Culture* culture = chosen;
    return culture ? *culture : device();
}

void Culture::setCurrent(const Culture& culture) { chosen = &culture; }

const Culture& Culture::find(std::string_view tag) {
    if (tag.empty()) return invariant();
    static std::mutex inUse;
    static std::map<std::string, Culture, std::less<>> known;
    const std::lock_guard lock(inUse);
    const auto found = known.find(tag);
    return found == known.end() ? known.try_emplace(std::string(tag), tag).first->second : found->second;
}

std::string Culture::shortDate(const LocalDate& date) const {
    if (name.empty() || !tools->shortDates) {
        return std::to_string(date.month) + "/" + std::to_string(date.day) + "/" + std::to_string(date.year);
    }
    const std::lock_guard lock(tools->datesInUse);
    icu::UnicodeString text;
    return narrow(tools->shortDates->format(date.daysSinceEpoch() * 86400000.0, text));
}

std::string Culture::toUpper(std::string_view text) const { return narrow(wide(text).toUpper(tools->locale)); }
std::string Culture::toLower(std::string_view text) const { return narrow(wide(text).toLower(tools->locale)); }

int Culture::compare(std::string_view a, std::string_view b) const {
    if (!tools->collator) return a.compare(b);
    UErrorCode error = U_ZERO_ERROR;
    return tools->collator->compare(wide(a), wide(b), error);
}

std::string toUpper(std::string_view text) { return Culture::invariant().toUpper(text); }
std::string toLower(std::string_view text) { return Culture::invariant().toLower(text); }

bool equalIgnoringCase(std::string_view a, std::string_view b) {
    return a == b || wide(a).caseCompare(wide(b), U_FOLD_CASE_DEFAULT) == 0;
}
