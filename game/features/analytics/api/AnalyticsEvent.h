// What is reported of the player: a name, a time and parameters. Of two values for one key the first stays, and an
// absent value adds nothing.
#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/data/Instant.h"
#include "game/features/analytics/api/AnalyticsConstants.h"

struct User;

// The kinds stay apart on the way to the providers. An enum travels as its `enumName`.
class AnalyticsValue {
public:
    using Content =
        std::variant<std::monostate, std::string, bool, int, std::int64_t, float, double, std::vector<std::string>>;

    AnalyticsValue() = default;  // absent
    template<class T>
        requires std::is_constructible_v<Content, T>
    AnalyticsValue(T value) : content(std::move(value)) {}
    template<class T>
    AnalyticsValue(const std::optional<T>& value) : content(value ? Content(*value) : Content()) {}

    bool isAbsent() const { return content.index() == 0; }
    std::string text() const;
    bool operator==(const AnalyticsValue&) const = default;

    Content content;
};

using AnalyticsParameters = OrderedMap<std::string, AnalyticsValue>;

class AnalyticsEvent {
public:
    class Parameters {
    public:
        void addIfMissing(const std::string& key, AnalyticsValue value);
        void addDictionary(const AnalyticsParameters& data);
        void addFrom(const Parameters& data) { addDictionary(data.dictionary); }
        AnalyticsParameters& getDictionary() { return dictionary; }
        const AnalyticsParameters& getDictionary() const { return dictionary; }
        std::string getParameterString() const;

    private:
        AnalyticsParameters dictionary;
    };

    virtual ~AnalyticsEvent() = default;

    Instant eventTime;
    std::string eventName;
    std::shared_ptr<User> user;  // none: the current one
    Parameters parameters;

    void addIfMissing(const std::string& key, AnalyticsValue value) { parameters.addIfMissing(key, std::move(value)); }
    void addIfMissing(const AnalyticsParameters& addThis) { parameters.addDictionary(addThis); }
    AnalyticsParameters& getDictionary() { return parameters.getDictionary(); }
    const AnalyticsParameters& getDictionary() const { return parameters.getDictionary(); }
    // None unless the value is of just that kind.
    template<class T>
    std::optional<T> getValue(const std::string& key) const {
        const AnalyticsValue* const value = getDictionary().find(key);
        const T* const found = value ? std::get_if<T>(&value->content) : nullptr;
        return found ? std::optional(*found) : std::nullopt;
    }

    std::string getSimpleString() const;  // for breadcrumbs and the server's log
    virtual std::string toString() const;
    // Under which the client settings remember an event that is sent only once.
    std::string clientSettingsName() const { return getClientSettingsEventName(eventName); }
    static std::string getClientSettingsEventName(const std::string& name) { return "AnalyticsEvent-" + name; }
    static std::string boolToString(std::optional<bool> value) { return value.value_or(false) ? "true" : "false"; }

protected:
    AnalyticsEvent(std::shared_ptr<User> user, std::string name, const AnalyticsParameters& given);
};

struct GeneralAnalyticsEvent : AnalyticsEvent {
    GeneralAnalyticsEvent(std::shared_ptr<User> user, std::string name, const AnalyticsParameters& given = {})
        : AnalyticsEvent(std::move(user), std::move(name), given) {}
};

// A purchase for real money.
struct SpendAnalyticsEvent : AnalyticsEvent {
    SpendAnalyticsEvent(std::shared_ptr<User> user, float spendValue, const AnalyticsParameters& given = {})
        : AnalyticsEvent(std::move(user), "SpendEvent", given), spendValue(spendValue) {}
    std::string toString() const override;
    const float spendValue;
};

// What an ad has earned.
struct AdAnalyticsEvent : AnalyticsEvent {
    AdAnalyticsEvent(std::shared_ptr<User> user, std::string name, double amount, std::string currency)
        : AnalyticsEvent(std::move(user), std::move(name), {}), amount(amount), currency(std::move(currency)) {}
    std::string toString() const override;
    const double amount;
    const std::string currency;
};

// The player's profile or summary.
struct UserUpdateEvent : AnalyticsEvent {
    explicit UserUpdateEvent(std::shared_ptr<User> user, const AnalyticsParameters& given = {})
        : AnalyticsEvent(std::move(user), "UserUpdate", given) {}
    std::string toString() const override { return "USER UPDATE:" + AnalyticsEvent::toString(); }
};

namespace CoreAnalyticsUtils {
std::string getPlatformString();
void copyInto(AnalyticsParameters& target, const AnalyticsParameters& source);  // replaces what is there
std::string getStringFromDictionary(const AnalyticsParameters& dictionary);     // [STEP=start][TYPE=info]
}  // namespace CoreAnalyticsUtils
