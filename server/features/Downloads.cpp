// Manifest, bundles and pictures. A name is looked up in a table, never joined to a path.
#include <charconv>
#include <filesystem>

#include "engine/base/OrderedMap.h"
#include "engine/types/Json.h"
#include "game/features/news/api/MessagingTopic.h"
#include "game/online/assets/BundleManifest.h"
#include "server/core/Calendar.h"
#include "server/core/Refusal.h"
#include "server/core/Routes.h"
#include "server/core/Transaction.h"
#include "server/features/Features.h"
#include "server/features/SharedFiles.h"
#include "server/net/Host.h"

namespace server {

namespace {

// Each prefix ends in a slash, and nameBelow cuts off just its length: "/bundles/android/a.bin"
// leaves "a.bin". The routes are added under the same constants, so the two can't drift apart.
constexpr std::string_view releasedPath = "/released/android/", bundlePath = "/bundles/android/";
constexpr std::string_view imagePath = "/images/", picturePath = "/pictures/";

// What the bundle folder's manifest.json lists; an empty release without one.
struct Release {
    std::string id, manifest;
    // Full path by bundle name. Apart from the manifest, a bundle request is answered only from
    // files listed here.
    OrderedMap<std::string, std::string> paths;
    // Goes with its release, so that what was read for one isn't handed out for the next.
    SharedFiles files = {};
};

Release readRelease(const std::string& folder) {
    const std::string path = folder + "/manifest.json";
    const std::string text = (folder.empty() ? std::nullopt : readFileIfPresent(path)).value_or("{}");
    auto manifest = fromJson<BundleManifest>(text, JsonSettings::standard, path);
    // The remainder is at most 2147483645, so with the one added the id still fits an int, and a
    // remainder of 0 becomes 1.
    manifest.manifestId = static_cast<int>(seedOf(text) % (INT32_MAX - 1)) + 1;
    // The text is made after the id was put in, so that the manifest carries the id under which it
    // is asked for.
    Release release{std::to_string(manifest.manifestId), toJson(manifest), {}};
    for (const auto& [name, entry] : manifest.deployedBundles) release.paths.set(name, folder + "/" + name);
    return release;
}

// The build may pack the bundles anew while the server runs.
class Shelf {
public:
    // The time is taken before the manifest is read. If the file is replaced in between, the next
    // call sees another time and reads again; the other way round that change would be missed.
    explicit Shelf(const std::string& folder) : folder(folder), written(lastWrite()), release(readRelease(folder)) {}

    // Whoever asks first after a change lets all others know.
    Release& current(Transaction& tx) {
        const auto latest = lastWrite();
        // While the manifest is missing, the last release stays in use.
        if (!latest || latest == written) return release;
        Release fresh = readRelease(folder);
        // Noted only once the reading has succeeded: if it throws, the next request tries again.
        written = latest;
        // The fresh release is in place either way. Its id comes from the manifest's text, so the
        // same text written again is no news.
        if (std::exchange(release, std::move(fresh)).id == release.id) return release;
        DLCManifestUpdatedMessage news;
        for (const std::string& userId : tx.loggedInUsers()) tx.send(userId, "messaging", news);
        return release;
    }

private:
    std::optional<std::filesystem::file_time_type> lastWrite() const {
        // With an error code, a missing file gives an empty time instead of an exception.
        std::error_code missing;
        const auto time = std::filesystem::last_write_time(folder + "/manifest.json", missing);
        return missing ? std::nullopt : std::optional(time);
    }

    // Stays ahead of the other two: members are set up in this order, and lastWrite needs the
    // folder.
    const std::string folder;
    std::optional<std::filesystem::file_time_type> written;
    Release release;
};

std::string nameBelow(std::string_view start, const Query& query) {
    return std::string(query.path().substr(start.size()));
}

// Only "bytes=N-" is a range here; any other gets the whole file.
Reply partOf(std::shared_ptr<const std::string> content, const Query& query) {
    Reply reply{200, "application/octet-stream", std::move(content), {{"accept-ranges", "bytes"}}};
    const std::string range = query.header("range"), size = std::to_string(reply.body.bytes->size());
    std::size_t first = 0;
    if (range.starts_with("bytes=")) std::from_chars(range.data() + 6, range.data() + range.size(), first);
    // Rebuilds the header from the number read and compares. "bytes=5-" matches; "bytes=5-9",
    // "bytes=-5" and an empty header don't, so they get the whole file with 200.
    if (range != "bytes=" + std::to_string(first) + "-") return reply;
    if (first >= reply.body.bytes->size()) return {.status = 416, .headers = {{"content-range", "bytes */" + size}}};
    reply.status = 206;
    // Of 100 bytes, "bytes=40-" is answered with "bytes 40-99/100".
    reply.headers["content-range"] =
        "bytes " + std::to_string(first) + "-" + std::to_string(reply.body.bytes->size() - 1) + "/" + size;
    reply.body.begin = first;
    return reply;
}

Reply uploadedPicture(Transaction& tx, const Query& query) {
    const std::string name = nameBelow(picturePath, query);
    // Also makes sure of four characters, so that size - 4 below doesn't wrap round.
    require(name.ends_with(".png"), "NOT_FOUND");
    const auto row =
        tx.database().row("SELECT png FROM pictures WHERE id = ?", {std::string_view(name).substr(0, name.size() - 4)});
    return {200, "image/png", need(row).text(0)};
}

}  // namespace

void addDownloads(Routes& routes, const std::string& bundleFolder) {
    // One shelf for both pages, so that the id which the first gives out is the one by which the
    // second knows its manifest.
    const auto shelf = std::make_shared<Shelf>(bundleFolder);
    routes.page("GET", std::string(releasedPath),
                [shelf](Transaction& tx, const Query&) { return Reply{.body = shelf->current(tx).id}; });
    routes.page("GET", std::string(bundlePath), [shelf](Transaction& tx, const Query& query) {
        Release& release = shelf->current(tx);
        const std::string name = nameBelow(bundlePath, query);
        if (name == "manifest_" + release.id + ".json") return Reply{200, "application/json", release.manifest};
        // Running games ask for what an older release had. A refusal would take back the news that they wait for.
        const std::string* const path = release.paths.find(name);
        auto content = path ? release.files.read(*path) : nullptr;
        return content ? partOf(std::move(content), query) : Reply{.status = 404};
    });
    routes.page("GET", std::string(imagePath),
                [files = std::make_shared<SharedFiles>()](Transaction& tx, const Query& query) {
                    auto picture = files->read(need(tx.catalogue().findImage(nameBelow(imagePath, query))));
                    require(picture != nullptr, "NOT_FOUND");
                    return Reply{200, "image/png", std::move(picture)};
                });
    routes.page("GET", std::string(picturePath), uploadedPicture);
}

}  // namespace server
