/*
 * Finds content by type and path, loads it, and shares what is still in use. The first search
 * scans the content folder into `files`, a map from lower-case path without ending to the real
 * names; family members are entered the same way, with their text kept in memory. find picks the
 * file through the type's loader, read makes the object, and `loaded` remembers it by a weak
 * pointer. loadAsync does the same in a coroutine, which waits for permit before it begins.
 */
#include "engine/scene/Resources.h"

#include <algorithm>
#include <filesystem>

#include "engine/base/Exception.h"
#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/data/Culture.h"
#include "engine/data/Files.h"
#include "engine/scene/Bundle.h"
#include "engine/scene/FileFamily.h"
#include "engine/scene/Template.h"
#include "engine/types/TypeDescription.h"

namespace {

using Loaders = std::unordered_map<const TypeInfo*, ResourceLoader>;
// Never destroyed, so the loaders stay usable while other statics are torn down at exit.
Loaders& loaders() {
    static Loaders& all = *new Loaders;
    return all;
}

}  // namespace

// A type without a loader of its own counts as a record in a .txt file; the empty `load` makes
// read take the way through create and readRecord.
const ResourceLoader& Resources::loaderOf(const TypeInfo& type) {
    const auto found = loaders().find(&type);
    if (found != loaders().end()) return found->second;
    static const ResourceLoader records{"", {".txt"}, nullptr};
    return records;
}

std::shared_ptr<void> Resources::read(const TypeInfo& type, const ResourceFile& file) {
    const ResourceLoader& loader = loaderOf(type);
    if (loader.load) return loader.load(file);
    std::shared_ptr<void> record = type.create();
    if (!record) throw Exception("There is no way to load " + type.title());
    readRecord(type, record.get(), file.read(), file.file);
    return record;
}

std::string ResourceFile::read() const { return text ? *text : readFile(file); }

void addResourceLoader(const TypeInfo& type, ResourceLoader loader) { loaders()[&type] = std::move(loader); }

void TextFile::describe(TypeDescription<TextFile>& type) { type.name("TextFile").field("text", &TextFile::text); }

Resources& resources() {
    static PerRun<Resources> all;
    return *all;
}

void Resources::scan() {
    namespace fs = std::filesystem;
    const fs::path folder = root;
    std::error_code problem;
    for (fs::recursive_directory_iterator at(folder, problem), end; !problem && at != end; at.increment(problem)) {
        if (at->path().filename().native().starts_with('.')) at.disable_recursion_pending();
        if (!at->is_regular_file()) continue;
        std::string name = at->path().lexically_relative(folder).generic_string();
        name.ends_with(".family") ? addFamily(name) : addFile(std::move(name));
    }
    if (files.empty()) logWarning("There is no content in " + folder.string());
    files[""];  // nobody looks again
}

void Resources::addFile(std::string name) {
    // Files that differ only in ending or case share a key: Oak.png and oak.txt are both under
    // `oak`.
    files[toLower(name.substr(0, name.rfind('.')))].push_back(std::move(name));
}

void Resources::addFamily(const std::string& name) {
    const std::string file = root + '/' + name, folder = name.substr(0, name.rfind('/') + 1);
    for (FamilyMember& member : membersOfFamily(readFile(file), file)) {
        familyTexts[folder + member.path] = std::make_shared<const std::string>(std::move(member.text));
        addFile(folder + member.path);
    }
}

std::optional<ResourceFile> Resources::find(const ResourceLoader& loader, std::string_view path) {
    if (files.empty()) scan();
    const std::string key = toLower(loader.folder + std::string(path));
    if (auto bundled = Bundle::findMounted(loader, key)) return bundled;
    // only what was seen in the folder is ever opened, whatever the path says
    const auto found = path.empty() ? files.end() : files.find(key);
    if (found == files.end()) return {};
    // The loader's order of endings decides when several files share the key.
    for (const std::string& ending : loader.endings)
        for (const std::string& name : found->second)
            if (toLower(name).ends_with(ending)) {
                // The path as spelled on disk, without folder and ending: `sprites/Oak.png`
                // becomes `Oak` if the folder is `sprites/`. Requests in different case thus meet
                // at one entry in `loaded`.
                const std::string known = name.substr(loader.folder.size(), name.rfind('.') - loader.folder.size());
                ResourceFile file{known, root + '/' + name};
                if (const auto made = familyTexts.find(name); made != familyTexts.end()) file.text = made->second;
                return file;
            }
    return {};
}

std::vector<std::string> Resources::list(const ResourceLoader& loader) {
    if (files.empty()) scan();
    std::vector<std::string> paths;
    for (const auto& [key, names] : files)
        if (key.starts_with(loader.folder))
            if (const auto file = find(loader, std::string_view(key).substr(loader.folder.size())))
                paths.push_back(file->path);
    std::ranges::sort(paths);
    return paths;
}

std::shared_ptr<void> Resources::load(const TypeInfo& type, std::string_view path) {
    const std::optional<ResourceFile> file = find(loaderOf(type), path);
    if (!file) return nullptr;
    std::weak_ptr<void>& known = loaded[{&type, file->path}];
    // An expired pointer, or a new empty one, means the object must be made again.
    if (auto shared = known.lock()) return shared;
    std::shared_ptr<void> made = read(type, *file);
    known = made;
    return made;
}

Task<std::shared_ptr<void>> Resources::loadAsync(const TypeInfo& type, std::string_view path) {
    const Key key{&type, toLower(path)};
    if (const auto running = loading.find(key); running != loading.end()) return running->second;
    Task<std::shared_ptr<void>> task = loadLater(&type, std::string(path));
    // loadLater erases the key at its end, so a task that is already done must not be entered
    // afterwards.
    if (task.isRunning()) loading.emplace(key, task);
    return task;
}

// Type and path come as pointer and copy, since the coroutine goes on after the caller's arguments
// are gone.
Task<std::shared_ptr<void>> Resources::loadLater(const TypeInfo* type, std::string path) {
    const Key key{type, toLower(path)};
    co_await resources().permit(path);
    std::shared_ptr<void> result;
    try {
        const std::optional<ResourceFile> file = resources().find(loaderOf(*type), path);
        const auto known = file ? resources().loaded.find({type, file->path}) : resources().loaded.end();
        if (known != resources().loaded.end()) result = known->second.lock();
        if (file && !result) {
            if (loaderOf(*type).onWorker) {
                result = co_await runOnPool([type, file = *file] { return read(*type, file); });
                // Looked up again, because a load of the same file may have finished while the
                // pool was reading.
                std::weak_ptr<void>& place = resources().loaded[{type, file->path}];
                if (auto shared = place.lock())
                    result = shared;  // somebody was quicker
                else
                    place = result;
            } else {
                result = resources().load(*type, path);
            }
        }
    } catch (const CancelledException&) {
        throw;
    } catch (...) {
        // The task still completes, with null for a failed load.
        logException(std::current_exception());
    }
    resources().loading.erase(key);
    co_return result;
}

// Without a hold the load goes on in the next frame; with one it waits until release names its
// path or hold(false) lets all go.
Task<> Resources::permit(const std::string& path) {
    if (!isHolding) return nextFrame();
    held.push_back({path, {}});
    return held.back().go.task();
}

void Resources::hold(bool hold) {
    isHolding = hold;
    if (hold) return;
    // The list is emptied first, so loads that wait anew while these wake don't get into the loop.
    for (const Held& waiting : std::exchange(held, {})) waiting.go.trySet();
}

std::vector<std::string> Resources::heldLoads() const {
    std::vector<std::string> paths;
    for (const Held& waiting : held) paths.push_back(waiting.path);
    return paths;
}

void Resources::release(std::string_view path) {
    const auto found = std::ranges::find(held, path, &Held::path);
    if (found == held.end()) throw Exception("no load waits for " + std::string(path));
    // Copied and erased before it is set, as waking the load may change `held`.
    const CompletionSource<> go = found->go;
    held.erase(found);
    go.trySet();
}

Task<> Resources::unloadUnused() {
    // Only entries whose object is already gone are dropped; what is in use stays shared.
    std::erase_if(loaded, [](const auto& one) { return one.second.expired(); });
    return nextFrame();
}
