/*
 * Keeps the lines in a plain list that is searched from the front, with at most one line for a
 * name, since every line comes in through `set`.
 */
#include "engine/net/HttpHeaders.h"

#include "engine/base/Exception.h"
#include "engine/data/Utf.h"

HttpHeaders::HttpHeaders(std::initializer_list<Line> given) {
    for (const auto& [name, value] : given) set(name, value);
}

void HttpHeaders::set(std::string name, std::string value) {
    if ((name + value).find_first_of("\r\n") != std::string::npos) throw Exception("a header can't hold a line break");
    // A replaced line loses its place: the new one goes to the end.
    std::erase_if(lines, [&](const Line& line) { return equalWithoutCase(line.first, name); });
    lines.emplace_back(std::move(name), std::move(value));
}

std::optional<std::string> HttpHeaders::find(std::string_view name) const {
    for (const auto& [known, value] : lines)
        if (equalWithoutCase(known, name)) return value;
    return std::nullopt;
}
