// The header lines of a request or an answer, in their order. Names are compared without regard to case.
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class HttpHeaders {
public:
    using Line = std::pair<std::string, std::string>;

    HttpHeaders() = default;
    HttpHeaders(std::initializer_list<Line> given);

    // Replaces a line of that name. Throws for a line break, which would begin another header.
    void set(std::string name, std::string value);
    std::optional<std::string> find(std::string_view name) const;

    auto begin() const { return lines.begin(); }
    auto end() const { return lines.end(); }

private:
    std::vector<Line> lines;
};
