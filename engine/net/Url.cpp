/*
 * Splits addresses into their parts, resolves references against a base address and handles
 * percent escapes. `Url::parse` takes off the scheme, the fragment, the query and the path in
 * turn, and what is left goes to `readAuthority` for the host and port. `resolveUrl` parses its
 * base in the same way and builds the result on its `origin`. An address that can't be parsed
 * gives an empty optional, not an exception.
 */
#include "engine/net/Url.h"

#include <algorithm>
#include <charconv>
#include <filesystem>

namespace {

constexpr auto nowhere = std::string_view::npos;

std::string lowered(std::string_view text) {
    std::string result(text);
    for (char& c : result) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    return result;
}

// 0 stands for an unknown scheme, which `Url::parse` refuses.
int usualPort(std::string_view scheme) {
    if (scheme == "http" || scheme == "ws") return 80;
    return scheme == "https" || scheme == "wss" ? 443 : 0;
}

// `from_chars` stops at the first character it can't use and accepts a minus sign, so both cases
// are ruled out here: "80a" and "-1" fail, and so does an empty text.
bool readWhole(std::string_view text, int& number, int base) {
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base);
    return error == std::errc() && end == text.data() + text.size() && !text.starts_with('-');
}

bool readAuthority(std::string_view authority, Url& url) {
    const bool inBrackets = authority.starts_with('[');
    const std::size_t hostEnd = authority.find(inBrackets ? ']' : ':');
    if (authority.find('@') != nowhere || (inBrackets && hostEnd == nowhere)) return false;
    url.host = lowered(inBrackets ? authority.substr(1, hostEnd - 1) : authority.substr(0, hostEnd));
    if (url.host.empty()) return false;
    // Adding `inBrackets` steps over the closing bracket: in "[::1]:8080" `hostEnd` is 4 and
    // ":8080" is left. Without brackets `hostEnd` is the colon itself.
    const std::string_view port = hostEnd == nowhere ? "" : authority.substr(hostEnd + inBrackets);
    return port.empty() ||
           (port[0] == ':' && readWhole(port.substr(1), url.port, 10) && url.port > 0 && url.port < 65536);
}

}  // namespace

std::optional<Url> Url::parse(std::string_view text) {
    const std::size_t schemeEnd = text.find("://");
    if (schemeEnd == nowhere || std::ranges::any_of(text, [](unsigned char c) { return c <= ' '; })) return {};
    Url url;
    url.scheme = lowered(text.substr(0, schemeEnd));
    url.port = usualPort(url.scheme);
    text.remove_prefix(schemeEnd + 3);
    // The fragment goes before the query is looked for, since a question mark behind '#' belongs
    // to the fragment.
    text = text.substr(0, text.find('#'));
    if (const std::size_t mark = text.find('?'); mark != nowhere) {
        url.query = text.substr(mark + 1);
        text = text.substr(0, mark);
    }
    const std::size_t slash = text.find('/');
    url.path = slash == nowhere ? "/" : text.substr(slash);
    if (!url.port || !readAuthority(text.substr(0, slash), url)) return {};
    return url;
}

std::string Url::authority() const {
    const std::string name = host.find(':') == nowhere ? host : '[' + host + ']';
    return port == usualPort(scheme) ? name : name + ':' + std::to_string(port);
}

std::string resolveUrl(std::string_view base, std::string_view reference) {
    const std::optional<Url> from = Url::parse(base);
    // A colon ahead of any slash, question mark or '#' means that the reference has a scheme of
    // its own. For "b.png" both searches find nothing and are equal, so it is resolved.
    if (!from || reference.find(':') < reference.find_first_of("/?#")) return std::string(reference);
    if (reference.starts_with("//")) return from->scheme + ':' + std::string(reference);
    const std::string_view path = reference.substr(0, reference.find_first_of("?#"));
    const std::string rest(reference.substr(path.size()));
    // "?b=2" replaces the query of the base, while "#top" or an empty reference keeps it.
    if (path.empty()) return from->origin() + (rest.starts_with('?') ? from->path : from->target()) + rest;
    // Joining with an absolute path drops the left side. The normal form then resolves the dots:
    // "/a/b.html" with "../c.png" becomes "/a/../c.png" and then "/c.png".
    const auto joined = std::filesystem::path(from->path).remove_filename() / path;
    return from->origin() + joined.lexically_normal().generic_string() + rest;
}

std::string percentEncode(std::string_view text) {
    std::string result;
    for (const unsigned char c : text) {
        // Works on bytes, so a letter beyond ASCII becomes several escapes: "é" in UTF-8 gives
        // %C3%A9.
        if ((c < 128 && std::isalnum(c)) || std::string_view("-._~").find(static_cast<char>(c)) != nowhere) {
            result += static_cast<char>(c);
        } else {
            constexpr std::string_view digits = "0123456789ABCDEF";
            result += {'%', digits[c >> 4], digits[c & 15]};
        }
    }
    return result;
}

std::string percentDecode(std::string_view text) {
    std::string result;
    for (std::size_t i = 0; i < text.size(); ++i) {
        int code = 0;
        // Two characters have to follow the sign: "%41" becomes "A", "%4" stays. A plus sign isn't
        // turned into a space.
        const bool isEscape = text[i] == '%' && i + 2 < text.size() && readWhole(text.substr(i + 1, 2), code, 16);
        result += isEscape ? static_cast<char>(code) : text[i];
        if (isEscape) i += 2;
    }
    return result;
}
