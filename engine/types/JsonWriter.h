// Writes described values as JSON text.
#pragma once
#include <string>
#include <string_view>

#include "engine/types/JsonSettings.h"

class JsonWriter {
public:
    explicit JsonWriter(const JsonSettings& settings);

    void value(const ValueType& type, const void* value);
    void null() { raw("null"); }
    void boolean(bool value) { value ? raw("true") : raw("false"); }
    template<class T>
    void number(T value);
    void text(std::string_view text);
    void raw(std::string_view text);

    void open(char bracket);
    void close(char bracket);
    void item();                                       // before each item of a list
    void member(std::string_view key);                 // `key` as it is written: "name":
    void key(const ValueType& type, const void* key);  // quoted whatever its type is

    const JsonSettings& settings() const { return *options; }
    std::string take();

private:
    char* room(std::size_t size) {
        if (static_cast<std::size_t>(limit - at) < size) grow(size);
        return at;
    }
    void grow(std::size_t size);
    void newLine();

    std::string buffer;
    char *at, *limit;
    const JsonSettings* options;
    int depth = 0;
};
