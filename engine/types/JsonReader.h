// Reads JSON straight into described values, without a tree in between. It also reads the values in template lines,
// where words need no quotes and tuples stand in round brackets.
#pragma once
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

#include "engine/types/JsonSettings.h"

class TemplateValues;
class TypeInfo;

// A number as it stands in the text: digits * 10^exponent.
struct JsonNumber {
    std::string_view text;
    std::uint64_t digits = 0;
    int exponent = 0;
    bool isNegative = false;
    bool isWhole = true;  // written without fraction and exponent
    bool isExact = true;  // `digits` holds them all
};

class JsonReader {
public:
    JsonReader(std::string_view text, const JsonSettings& settings, std::string_view source,
               const TemplateValues* templates = nullptr);

    // Any value of that type. Null leaves it as it is.
    void value(const ValueType& type, void* target);
    void finish();  // fails if anything but blanks is left

    // The first character of what comes next, 0 at the end.
    char peek() {
        while (at != end && (*at == ' ' || *at == '\n' || *at == '\r' || *at == '\t')) ++at;
        return at == end ? '\0' : *at;
    }
    bool null();
    bool boolean();
    // T is a number type. Text that holds a number counts as one.
    template<class T>
    T number();
    JsonNumber anyNumber();
    // Text, or the digits of a number. The view lives until the next text is read.
    std::string_view text();
    void text(std::string& target) { target = text(); }
    void skip();
    std::string_view raw();  // skips a value and gives its text

    // for (bool more = in.open('['); more; more = in.another(']')) ...
    bool open(char bracket);
    bool another(char closing) {
        const char next = peek();
        if (next != ',' && next != closing) failBetween(closing);
        ++at;
        if (next == ',') return true;
        --depth;
        return false;
    }
    // With the colon behind it.
    std::string_view key();
    void key(const ValueType& type, void* target);
    // Steps over this very text if it comes next.
    bool isNext(std::string_view text) {
        peek();
        if (static_cast<std::size_t>(end - at) < text.size() || std::memcmp(at, text.data(), text.size())) return false;
        at += text.size();
        return true;
    }

    // A text member of the object that comes next, wherever it stands there; empty if there is none. Reads nothing.
    std::string_view lookAhead(std::string_view member);

    const JsonSettings& settings() const { return *options; }
    // Set while a template line is read.
    const TemplateValues* templates() const { return templateValues; }
    std::size_t position() const { return at - begin; }
    void goBackTo(std::size_t position) { at = begin + position; }

    // Names the place of the value that was begun last, or of the given position.
    [[noreturn]] void fail(const std::string& problem);
    [[noreturn]] void failAt(std::size_t position, const std::string& problem, std::exception_ptr inner = {});
    std::string found();  // what stands at the present place, for messages

private:
    void colon();
    [[noreturn]] void failBetween(char closing);
    std::string_view quoted();
    std::string_view unescaped(const char* start);
    std::string_view word();
    bool literal(std::string_view word);

    const char *begin, *end, *at;
    const JsonSettings* options;
    const TemplateValues* templateValues;
    std::string_view source;
    std::string scratch;
    int depth = 0;
    bool isInKey = false;  // where a word ends before a colon
};
