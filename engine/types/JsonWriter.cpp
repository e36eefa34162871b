/*
 * Writes JSON into one growing character buffer, front to back. `at` is the next free place and
 * `limit` the buffer's end; `room` makes sure of enough space and gives the place to write to, and
 * the caller then moves `at` on. Containers go through `open`, then `item`, `member` or `key`
 * before each value, then `close`. No flag tells whether a comma is due: the last character
 * written does. `take` hands over the result and ends the writer's work.
 */
#include "engine/types/JsonWriter.h"

#include <charconv>
#include <cmath>
#include <cstdint>
#include <cstring>

#include "engine/base/Exception.h"
#include "engine/types/JsonText.h"
#include "engine/types/ValueType.h"

namespace {

constexpr int deepest = 200;  // records that contain themselves end here instead of on the stack's end

}  // namespace

JsonWriter::JsonWriter(const JsonSettings& settings) : options(&settings) {
    buffer.resize(500);
    at = buffer.data();
    limit = at + buffer.size();
}

// Gives at least `size` free characters and at least doubles what is used: 490 used and 20 wanted
// make 980. The text may move, so pointers into the buffer must be fetched again afterwards; only
// offsets stay valid.
void JsonWriter::grow(std::size_t size) {
    const std::size_t used = at - buffer.data();
    buffer.resize(used + std::max(used, size));
    at = buffer.data() + used;
    limit = buffer.data() + buffer.size();
}

// Cuts off the unused rest and moves the buffer out. `at` and `limit` aren't set anew, so nothing
// may be written after this.
std::string JsonWriter::take() {
    buffer.resize(at - buffer.data());
    return std::move(buffer);
}

void JsonWriter::value(const ValueType& type, const void* value) {
    const ValueType* writer = &type;
    // With several converters for one type the last one wins. It gets the same pointer, so it must
    // understand the original type's memory, and it also decides what counts as empty.
    for (const auto& [original, converted] : options->converters) {
        if (original == &type) writer = converted;
    }
    if (writer->isEmpty(value)) return null();
    writer->write(value, *this);
}

void JsonWriter::raw(std::string_view text) {
    std::memcpy(room(text.size()), text.data(), text.size());
    at += text.size();
}

void JsonWriter::open(char bracket) {
    if (++depth > deepest) {
        throw Exception("JSON can't show more than " + std::to_string(deepest) +
                        " levels: does a record contain itself?");
    }
    *room(1) = bracket;
    ++at;
}

void JsonWriter::close(char bracket) {
    // Lowered before the line break, so that the bracket lines up with the line that opened it. An
    // empty container stays together as [] or {} even with indentation.
    --depth;
    const bool isEmpty = at[-1] == (bracket == '}' ? '{' : '[');
    if (options->indent && !isEmpty) newLine();
    *room(1) = bracket;
    ++at;
}

void JsonWriter::newLine() {
    const std::size_t spaces = static_cast<std::size_t>(depth) * options->indent;
    char* to = room(1 + spaces);
    *to = '\n';
    std::memset(to + 1, ' ', spaces);
    at += 1 + spaces;
}

// A value never ends in an opening bracket, so the last character tells whether this is the first one.
void JsonWriter::item() {
    if (at[-1] != '[' && at[-1] != '{') {
        *room(1) = ',';
        ++at;
    }
    if (options->indent) newLine();
}

// The key must come finished, with quotes, escapes and colon; nothing but the space is added here.
void JsonWriter::member(std::string_view key) {
    item();
    raw(key);
    if (options->indent) raw(" ");
}

void JsonWriter::key(const ValueType& type, const void* key) {
    item();
    // An offset, not a pointer, since writing the key may move the buffer.
    const std::size_t start = at - buffer.data();
    type.write(key, *this);
    // JSON keys must be text, so a key written as 5 is shifted by one and becomes "5". `at` still
    // marks the end before the shift, which puts the closing quote at at[1].
    if (buffer[start] != '"') {
        room(2);
        char* const begin = buffer.data() + start;
        std::memmove(begin + 1, begin, at - begin);
        *begin = '"';
        at[1] = '"';
        at += 2;
    }
    raw(options->indent ? ": " : ":");
}

void JsonWriter::text(std::string_view text) {
    // Enough for text without escapes and both quotes. Each escape may use up more, so the rest
    // plus the closing quote is asked for again after it.
    char* to = room(text.size() + 2);
    *to++ = '"';
    const char* from = text.data();
    const char* const end = from + text.size();
    while (true) {
        while (end - from >= 8 && isPlainText8(from)) {
            std::memcpy(to, from, 8);
            from += 8;
            to += 8;
        }
        while (from != end && isPlainText(*from)) *to++ = *from++;
        if (from == end) break;
        // `raw` writes at `at` and may move the buffer, so `to` is handed over here and fetched
        // anew below.
        at = to;
        const char c = *from;
        if (static_cast<signed char>(c) < 0) {
            if (const int length = utf8Length(from, end)) {
                raw({from, static_cast<std::size_t>(length)});
                from += length;
            } else {
                // One replacement for each broken byte: a three-byte character cut after its
                // second byte gives two.
                raw("\\ufffd");  // the other side would refuse the whole text
                ++from;
            }
        } else {
            ++from;
            switch (c) {
                case '"':
                    raw("\\\"");
                    break;
                case '\\':
                    raw("\\\\");
                    break;
                case '\n':
                    raw("\\n");
                    break;
                case '\r':
                    raw("\\r");
                    break;
                case '\t':
                    raw("\\t");
                    break;
                case '\b':
                    raw("\\b");
                    break;
                case '\f':
                    raw("\\f");
                    break;
                default:
                    raw(c < 16 ? "\\u000" : "\\u001");
                    raw({&"0123456789abcdef"[c & 15], 1});
            }
        }
        to = room(end - from + 1);
    }
    *to++ = '"';
    at = to;
}

template<class T>
void JsonWriter::number(T value) {
    constexpr std::size_t longest = 32;
    char* const start = room(longest);
    if constexpr (std::is_floating_point_v<T>) {
        // JSON has no such numbers, so they are written as text.
        if (!std::isfinite(value)) {
            return raw(std::isnan(value) ? "\"NaN\"" : value > 0 ? "\"Infinity\"" : "\"-Infinity\"");
        }
        // Six digits are always exact, and most numbers in the game have no more: quicker than the general way.
        const T thousandfold = std::abs(value) * 1000;
        if (thousandfold < 1000000) {
            const auto whole = static_cast<std::uint32_t>(thousandfold + T(0.5));
            // Taken only if the rounded thousandths give back the very same value; 0.0001 rounds
            // to 0 and goes the general way. So does negative zero, whose sign would be lost here.
            if (static_cast<T>(whole) / 1000 == std::abs(value) && whole < 1000000 && (whole || !std::signbit(value))) {
                char* to = start;
                if (value < 0) *to++ = '-';
                to = std::to_chars(to, to + 4, whole / 1000).ptr;
                // Trailing zeros are dropped, but one digit always follows the point: 12.5 gives
                // 12500 and "12.5", 0.05 gives 50 and "0.05", 2 gives "2.0".
                const std::uint32_t rest = whole % 1000;
                *to++ = '.';
                *to++ = static_cast<char>('0' + rest / 100);
                if (rest % 100) *to++ = static_cast<char>('0' + rest / 10 % 10);
                if (rest % 10) *to++ = static_cast<char>('0' + rest % 10);
                at = to;
                return;
            }
        }
        at = std::to_chars(start, start + longest, value).ptr;
        // A float stays one for readers that tell 2 from 2.0.
        if (std::string_view(start, at - start).find_first_of(".e") == std::string_view::npos) raw(".0");
    } else {
        at = std::to_chars(start, start + longest, value).ptr;
    }
}
// The template's body is visible only here, so a number type missing from this list fails to link.
template void JsonWriter::number(int);
template void JsonWriter::number(unsigned);
template void JsonWriter::number(long);
template void JsonWriter::number(unsigned long);
template void JsonWriter::number(long long);
template void JsonWriter::number(unsigned long long);
template void JsonWriter::number(float);
template void JsonWriter::number(double);
