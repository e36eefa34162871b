/*
 * Parses link text into a command, parameters, query and referrer, and answers questions about the
 * link that waits. The text is cleaned and decoded, cut down to an embedded link if it holds one,
 * then split into path and query. The static helpers look the service up on each call and do
 * without it when there is none.
 */
#include "game/online/links/DeepLinkingServiceApi.h"

#include <algorithm>
#include <ranges>

#include "engine/base/Log.h"
#include "engine/net/Url.h"
#include "game/core/startup/ServiceLocator.h"
#include "game/core/text/UrlHelper.h"

namespace {

constexpr std::string_view marker = "tav_deep_link";  // within a longer address

// Drops spaces and control bytes, and puts one '?' for each character outside ASCII: the two bytes
// C3 A9 become a single '?', since only the lead byte is at or above C0.
std::string cleaned(std::string_view text) {
    std::string clean;
    for (const unsigned char byte : text) {
        const bool beginsWideCharacter = byte >= 0xC0;
        if (beginsWideCharacter) clean += '?';
        if (byte > ' ' && byte < 0x80) clean += static_cast<char>(byte);
    }
    return clean;
}

std::string urlDecoded(std::string text) {
    // Pluses go first, or a plus that was percent-encoded would turn into a space too: "a%2Bb+c"
    // has to give "a+b c".
    std::ranges::replace(text, '+', ' ');
    return percentDecode(text);
}

// Empty text passes, so an address with an empty host is accepted. The parameter is unsigned
// because `isalnum` is undefined for negative values.
bool consistsOf(std::string_view text, std::string_view besidesLettersAndDigits) {
    return std::ranges::all_of(
        text, [&](unsigned char c) { return std::isalnum(c) || besidesLettersAndDigits.find(c) != text.npos; });
}

// In a web address the path holds the command, in any other the host does. None when the text is no address.
std::optional<std::string> commandPathOf(std::string_view address) {
    const std::size_t colon = address.find(':');
    // The colon test comes first and so keeps `address[0]` from being read on empty text.
    if (colon == address.npos || !std::isalpha(static_cast<unsigned char>(address[0])) ||
        !consistsOf(address.substr(0, colon), "+-."))
        return std::nullopt;
    std::string_view rest = address.substr(colon + 1);
    rest = rest.substr(0, rest.find('?'));
    if (!rest.starts_with("//")) return std::string(rest);

    const std::size_t pathStart = std::min(rest.find('/', 2), rest.size());
    std::string host(rest.substr(2, pathStart - 2));
    host = host.substr(0, host.find(':'));
    if (!consistsOf(host, "-._")) return std::nullopt;
    for (char& c : host) c = static_cast<char>(std::tolower(c));
    return (address.starts_with("http") ? "" : host) + std::string(rest.substr(pathStart));
}

void readPath(std::string path, DeepLinkDescription& link) {
    // For a path of nothing but slashes the first erase empties it, and the second then starts at
    // npos + 1, which is 0. The command stays empty in that case.
    path.erase(0, path.find_first_not_of('/'));
    path.erase(path.find_last_not_of('/') + 1);
    for (const auto step : std::views::split(path, '/')) link.parameters.emplace_back(step.begin(), step.end());
    if (link.parameters.empty()) return;
    link.command = link.parameters.front();
    link.parameters.erase(link.parameters.begin());
}

}  // namespace

std::shared_ptr<DeepLinkDescription> DeepLinkDescription::fromDeepLinkString(std::string_view text) {
    std::string address = urlDecoded(cleaned(text));
    if (const std::size_t found = address.rfind(marker); found != address.npos) {
        const std::size_t start = found + marker.size() + 1;
        if (start > address.size()) return nullptr;
        address = "scheme://" + address.substr(start);
    }
    address = address.substr(0, address.find('#'));
    const std::optional<std::string> path = commandPathOf(address);
    if (!path) return nullptr;

    const auto link = std::make_shared<DeepLinkDescription>();
    readPath(*path, *link);
    link->queryParameters = UrlHelper::decodeQueryParameters(address);
    std::string names;  // never their values: a link may carry a sign-in
    for (const auto& [name, value] : link->queryParameters) {
        names += ' ' + name;
        // The first of the two names met in the query wins; a later one doesn't replace it.
        if (!link->referrerId && (name == "tav_rid" || name == "rid")) link->referrerId = urlDecoded(value);
    }
    logInfo("DeepLinkDescription: command='" + link->command + "' queryParameters:" + names);
    return link;
}

std::string DeepLinkDescription::toString() const {
    std::string text = command;
    for (const std::string& parameter : parameters) text += '/' + parameter;
    return text;
}

std::optional<std::string> DeepLinkingServiceApi::getReferrerCode() const {
    const Link link = getDeepLinkDescription();
    return link ? link->referrerId : std::nullopt;
}

DeepLinkingServiceApi::Link DeepLinkingServiceApi::deepLinkDescriptionIfMatch(
    std::optional<std::string_view> command) const {
    const Link link = getDeepLinkDescription();
    return link && (!command || link->matchesCommand(*command)) ? link : nullptr;
}

DeepLinkingServiceApi::Link DeepLinkingServiceApi::getDeepLinkDescriptionIfMatch(
    std::optional<std::string_view> command) {
    const auto* const service = ServiceLocator::safeGetService<DeepLinkingServiceApi>();
    return service ? service->deepLinkDescriptionIfMatch(command) : nullptr;
}

void DeepLinkingServiceApi::clearDeepLinkDescription() {
    if (auto* const service = ServiceLocator::safeGetService<DeepLinkingServiceApi>()) service->clearDeepLink();
}
