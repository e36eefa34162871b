/*
 * Builds analytics events and turns them into text for logs. The constructor stamps the time and
 * passes the given parameters through addIfMissing, which guards the dictionary. For printing,
 * getStringFromDictionary asks each value for its text, AsText picks the form by kind, and the
 * toString overrides put their own fields before the common part.
 */
#include "game/features/analytics/api/AnalyticsEvent.h"

#include "engine/data/NumberText.h"
#include "game/core/time/TimeUtil.h"
#include "game/online/config/ClientVersion.h"

namespace {

struct AsText {
    std::string operator()(std::monostate) const { return ""; }
    std::string operator()(const std::string& text) const { return text; }
    // A non-template match wins over the integral template, which would otherwise print true as 1.
    std::string operator()(bool value) const { return value ? "True" : "False"; }
    std::string operator()(std::integral auto number) const { return std::to_string(number); }
    std::string operator()(std::floating_point auto number) const { return toText(number); }
    std::string operator()(const std::vector<std::string>& list) const {
        std::string joined;
        // The first item is known by its address and not its content, so {"a", "a"} gives "a,a".
        for (const std::string& item : list) joined += (&item == list.data() ? "" : ",") + item;
        return joined;
    }
};

}  // namespace

std::string AnalyticsValue::text() const { return std::visit(AsText(), content); }

void AnalyticsEvent::Parameters::addIfMissing(const std::string& key, AnalyticsValue value) {
    // An absent value must not take the key, or a later real value would be refused.
    if (!value.isAbsent() && !dictionary.contains(key)) dictionary.set(key, std::move(value));
}

void AnalyticsEvent::Parameters::addDictionary(const AnalyticsParameters& data) {
    for (const auto& [key, value] : data) addIfMissing(key, value);
}

std::string AnalyticsEvent::Parameters::getParameterString() const {
    return CoreAnalyticsUtils::getStringFromDictionary(dictionary);
}

AnalyticsEvent::AnalyticsEvent(std::shared_ptr<User> user, std::string name, const AnalyticsParameters& given)
    : eventTime(TimeUtil::now()), eventName(std::move(name)), user(std::move(user)) {
    addIfMissing(given);
}

std::string AnalyticsEvent::getSimpleString() const {
    return eventName + " @ " + TimeUtil::instantToSimpleISO8601Format(eventTime) + " --> " +
           parameters.getParameterString();
}

std::string AnalyticsEvent::toString() const {
    return "[" + eventName + "]\n[" + TimeUtil::instantToSimpleISO8601Format(eventTime) + "][" +
           parameters.getParameterString() + "]";
}

std::string SpendAnalyticsEvent::toString() const {
    return "SPEND:[value=" + toText(spendValue) + "]" + AnalyticsEvent::toString();
}

std::string AdAnalyticsEvent::toString() const {
    return "AD:[amount=" + toText(amount) + "][currency=" + currency + "]" + AnalyticsEvent::toString();
}

std::string CoreAnalyticsUtils::getPlatformString() { return ClientVersion::clientOs; }

void CoreAnalyticsUtils::copyInto(AnalyticsParameters& target, const AnalyticsParameters& source) {
    // Absent values are copied too and can replace real ones.
    for (const auto& [key, value] : source) target.set(key, value);
}

std::string CoreAnalyticsUtils::getStringFromDictionary(const AnalyticsParameters& dictionary) {
    std::string text;
    // Absent values can still get in through copyInto or the mutable getDictionary.
    for (const auto& [key, value] : dictionary)
        if (!value.isAbsent()) text += "[" + key + "=" + value.text() + "]";
    return text;
}
