/*
 * Packs files into one compressed text and finds them again by key. `open` reads and checks a
 * whole bundle into memory, `mount` puts it at the front of a shared list, and `findMounted` asks
 * the bundles in that list from the front. The list holds weak pointers, so a bundle drops out of
 * the search once its last holder lets go.
 */
#include "engine/scene/Bundle.h"

#include <algorithm>
#include <charconv>

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/data/Culture.h"
#include "engine/data/Files.h"
#include "engine/data/Gzip.h"

namespace {

constexpr std::string_view signature = "CVB1";

PerRun<std::vector<std::weak_ptr<Bundle>>> mounted;

// Cuts a piece off the front of `rest`. The piece is a view, valid only as long as the text behind
// it.
std::string_view take(std::string_view& rest, std::size_t length) {
    if (length > rest.size()) throw Exception("it is cut short");
    const std::string_view taken = rest.substr(0, length);
    rest.remove_prefix(length);
    return taken;
}

std::string_view takeLine(std::string_view& rest) {
    // Without a line break `find` gives npos, which is longer than any rest, so `take` throws.
    const std::string_view line = take(rest, rest.find('\n'));
    take(rest, 1);
    return line;
}

// Templates, records and pictures, whose loaders need no file on disk. Shaders are programs, and never downloaded.
bool mayBeBundled(const std::string& name) {
    return !name.starts_with("shaders/") &&
           (name.ends_with(".txt") || name.ends_with(".png") || name.ends_with(".jpg") || name.ends_with(".ogg"));
}

}  // namespace

std::string Bundle::pack(const Files& files) {
    std::string all;
    for (const auto& [name, bytes] : files) {
        if (!mayBeBundled(toLower(name))) throw Exception("A bundle can't hold " + name);
        all += name + '\n' + std::to_string(bytes.size()) + '\n' + bytes;
    }
    return std::string(signature).append(textOf(gzip(all)));
}

void Bundle::unpack(std::string_view packed) {
    // This also removes the signature, so that only the gzip stream is left for the next line.
    if (take(packed, signature.size()) != signature) throw Exception("it is no bundle");
    const std::string all = gunzip(bytesOf(packed));
    for (std::string_view rest = all; !rest.empty();) {
        const std::string name(takeLine(rest));
        // Checked here as well as in `pack`, since the file may have been made in another way.
        if (!mayBeBundled(toLower(name))) throw Exception("it holds " + name);
        const std::string_view digits = takeLine(rest);
        // Stays npos if no number can be read, and then `take` throws.
        std::size_t length = std::string_view::npos;
        std::from_chars(digits.data(), digits.data() + digits.size(), length);
        // "templates/Shop.txt" gets the key "templates/shop". Files that differ only in their
        // ending share a key, hence the list. The bytes are copied, as `all` ends with this
        // function.
        entries[toLower(name.substr(0, name.rfind('.')))].push_back(
            {name, std::make_shared<const std::string>(take(rest, length))});
    }
}

std::shared_ptr<Bundle> Bundle::open(const std::string& file) {
    try {
        const auto bundle = std::make_shared<Bundle>();
        bundle->file = file;
        bundle->unpack(readFile(file));
        return bundle;
    } catch (const Exception& failure) {
        logWarning("The bundle " + file + " can't be opened: " + failure.message());
        return nullptr;
    }
}

void Bundle::mount(const std::shared_ptr<Bundle>& bundle) {
    // Entries of bundles that are gone are dropped here; until then `findMounted` skips them.
    std::erase_if(*mounted, [](const auto& one) { return one.expired(); });
    mounted->insert(mounted->begin(), bundle);
}

std::optional<ResourceFile> Bundle::findMounted(const ResourceLoader& loader, const std::string& key) {
    for (const auto& one : *mounted)
        if (const auto bundle = one.lock())
            if (auto found = bundle->find(loader, key)) return found;
    return {};
}

std::optional<ResourceFile> Bundle::find(const ResourceLoader& loader, const std::string& key) const {
    const auto found = entries.find(key);
    if (found == entries.end()) return {};
    // The order of the loader's endings decides between files of one key, not their order in the
    // bundle.
    for (const std::string& ending : loader.endings)
        for (const auto& [name, bytes] : found->second)
            if (toLower(name).ends_with(ending)) {
                // Without folder and ending, but in the file's own case: "templates/Shop.txt"
                // becomes "Shop" for a loader of "templates/".
                const std::string known = name.substr(loader.folder.size(), name.rfind('.') - loader.folder.size());
                return ResourceFile{known, file + '/' + name, bytes};
            }
    return {};
}
