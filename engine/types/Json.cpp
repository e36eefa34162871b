/*
 * Runs a JsonWriter or JsonReader over a described type. Both ways of reading go through
 * withPlace, so that foreign exceptions become JsonExceptions too.
 */
#include "engine/types/Json.h"

#include "engine/types/JsonReader.h"
#include "engine/types/JsonWriter.h"
#include "engine/types/TemplateValues.h"

constinit const JsonSettings JsonSettings::standard;

namespace {

// What a setter, a converter or `afterRead` throws gets the place in the text too.
template<class F>
auto withPlace(JsonReader& in, F&& read) {
    try {
        return read();
    } catch (const JsonException&) {
        // Already has its place. The two below pass unchanged, so that callers can still tell them
        // from bad text.
        throw;
    } catch (const CancelledException&) {
        throw;
    } catch (const std::bad_alloc&) {
        throw;
    } catch (const std::exception& exception) {
        // The original exception goes along as the inner one.
        in.failAt(in.position(), exception.what(), std::current_exception());
    }
}

}  // namespace

std::string writeJson(const ValueType& type, const void* value, const JsonSettings& settings) {
    JsonWriter out(settings);
    out.value(type, value);
    return out.take();
}

void readJson(const ValueType& type, void* value, std::string_view text, const JsonSettings& settings,
              std::string_view source) {
    JsonReader in(text, settings, source);
    withPlace(in, [&] {
        if (!in.peek()) in.fail("there is no text");
        in.value(type, value);
        in.finish();
    });
}

std::size_t readTemplateValue(const ValueType& type, void* value, std::string_view text, const TemplateValues& values) {
    JsonReader in(text, JsonSettings::standard, "value", &values);
    return withPlace(in, [&] {
        in.value(type, value);
        // Without finish(), since more may follow the value: the caller continues from this
        // position.
        return in.position();
    });
}
