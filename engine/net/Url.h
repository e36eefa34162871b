// Addresses of the network, taken apart and put together.
#pragma once
#include <optional>
#include <string>
#include <string_view>

struct Url {
    // None for anything but an http, https, ws or wss address with a host.
    static std::optional<Url> parse(std::string_view text);

    bool isSecure() const { return scheme == "https" || scheme == "wss"; }
    std::string authority() const;  // the host, and the port where it isn't the usual one
    std::string origin() const { return scheme + "://" + authority(); }
    std::string target() const { return query.empty() ? path : path + '?' + query; }

    std::string scheme, host;  // in lower case; the host without the brackets of an IPv6 address
    int port = 0;
    std::string path;  // at least "/"
    std::string query;
};

// Where `reference` leads from the address `base`: "/api" replaces the whole path, "b.png" only its last part.
std::string resolveUrl(std::string_view base, std::string_view reference);

// For one value of a query or a form: all but letters, digits and -._~ becomes %XX.
std::string percentEncode(std::string_view text);
// A percent sign without two digits stays as it is.
std::string percentDecode(std::string_view text);
