// JSON as the game exchanges and stores it. The wire's form is the standard one of `toJson` and `fromJson`:
// enumerations by name, families by "type", absent members left out, unknown ones skipped. It never changes, so any
// thread may use it.
#pragma once
#include "engine/async/Task.h"
#include "engine/types/Json.h"

class JsonService {
public:
    // On a worker; the value or the failure arrives on the main thread. A `JsonException` names line and path.
    template<class T>
    static Task<T> deserializeAsync(std::string text, CancellationToken token = {}) {
        return runOnPool([text = std::move(text)] { return fromJson<T>(text); }, std::move(token));
    }
    // What the value points to must not change until the text is there.
    template<class T>
    static Task<std::string> serializeAsync(T value, CancellationToken token = {}) {
        return runOnPool([value = std::move(value)] { return toJson(value); }, std::move(token));
    }
};

// For local files, preferences and JSON inside texts: enumerations are numbers, a subclass is named by "$type", and
// what fails gives nothing.
class JsonConvertExtension {
public:
    enum Opt {
        DEFAULT = 0,
        ERROR_ON_MISSING_MEMBERS = 1,  // members of the text that the record lacks
        IGNORE_MISSING_MEMBERS = 2,
        FORCE_INCLUDE_TYPE_NAMES = 4,
        NO_TYPE_NAMES = 8,
        INCLUDE_NULL_VALUES = 16,
        IGNORE_NULL_VALUES = 32,
        HUMAN_READABLE = 64
    };

    template<class T>
    static std::optional<std::string> Serialize(const T& value, int options = DEFAULT) {
        try {
            return toJson(value, TranslateOptsToSettings(options));
        } catch (const Exception&) {
            return std::nullopt;
        }
    }
    template<class T>
    static std::optional<T> Deserialize(std::string_view text, int options = DEFAULT) {
        return tryFromJson<std::optional<T>>(text, TranslateOptsToSettings(options)).value_or(std::nullopt);
    }

    static JsonSettings TranslateOptsToSettings(int options) {
        const TypeNames unlessForced = options & NO_TYPE_NAMES ? TypeNames::never : TypeNames::whenDifferent;
        return {.enumsAsNames = false,
                .writeNulls = (options & INCLUDE_NULL_VALUES) != 0,
                .indent = options & HUMAN_READABLE ? 2 : 0,
                .failOnUnknownMembers = (options & ERROR_ON_MISSING_MEMBERS) != 0,
                .typeNames = options & FORCE_INCLUDE_TYPE_NAMES ? TypeNames::always : unlessForced,
                .families = false};
    }
};
