/*
 * Turns the query part of a link into parameters in one pass: it cuts off the fragment and the
 * leading question marks, splits the rest at "&" and ";", and joins the values of a repeated key
 * with commas.
 */
#include "game/core/text/UrlHelper.h"

OrderedMap<std::string, std::string> UrlHelper::decodeQueryParameters(std::string_view uri) {
    OrderedMap<std::string, std::string> parameters;
    uri = uri.substr(0, uri.find('#'));
    // Without a "?" the query is empty, and so is the result.
    std::string_view query = uri.substr(std::min(uri.find('?'), uri.size()));
    query.remove_prefix(std::min(query.find_first_not_of('?'), query.size()));
    while (!query.empty()) {
        const size_t end = query.find_first_of("&;");
        const std::string_view piece = query.substr(0, end);
        query.remove_prefix(end == std::string_view::npos ? query.size() : end + 1);

        // Empty parts between "=" signs don't count: "x==1" is "x=1".
        std::vector<std::string> parts(1);
        for (const char c : piece) {
            if (c != '=')
                parts.back() += c;
            else if (!parts.back().empty())
                parts.emplace_back();
        }
        // A trailing "=" leaves an empty last part: "x=" becomes x with an empty value, and "="
        // alone has no key and is skipped.
        if (parts.back().empty()) parts.pop_back();
        if (parts.empty()) continue;

        std::string value;
        // Later "=" signs belong to the value: "a=b=c" gives a the value "b=c".
        for (size_t i = 1; i < parts.size(); ++i) value += (i > 1 ? "=" : "") + parts[i];
        if (std::string* const before = parameters.find(parts[0]))
            *before += "," + value;
        else
            parameters.set(parts[0], value);
    }
    return parameters;
}
