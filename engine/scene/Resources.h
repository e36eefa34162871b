// What the folder content/ holds: templates, pictures, sounds, texts, records. Found by a path without ending, in any
// letter case, and shared as long as somebody holds it.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/async/Task.h"
#include "engine/types/Described.h"
#include "engine/types/ValueTypes.h"

struct ResourceFile {
    std::string path;                              // as it stands in the folder, without the ending
    std::string file;                              // to be opened
    std::shared_ptr<const std::string> text = {};  // of a member of a family or a bundle, which is no file of its own
    std::string read() const;
};

// How one type is loaded. A type without a loader is read as a record: see `readRecord`.
struct ResourceLoader {
    std::string folder;                // below content/, with a slash at its end, or empty
    std::vector<std::string> endings;  // the first one that is there counts: {".png", ".jpg"}
    std::function<std::shared_ptr<void>(const ResourceFile&)> load;  // throws when the file is broken
    bool onWorker = false;  // `load` touches no scene object: it may run on a worker
};
void addResourceLoader(const TypeInfo& type, ResourceLoader loader);
// Once a process, in the function that registers the types of the folder.
template<class T>
void addResourceLoader(std::string folder, std::vector<std::string> endings,
                       std::function<std::shared_ptr<T>(const ResourceFile&)> load, bool onWorker = false) {
    addResourceLoader(typeOf<T>(), {std::move(folder), std::move(endings), std::move(load), onWorker});
}

// A file as it is.
struct TextFile {
    static void describe(TypeDescription<TextFile>& type);
    std::string text;
};

class Resources {
public:
    // The application says where its content lies, before anything is loaded.
    void setContentFolder(std::string folder) { root = std::move(folder); }
    const std::string& contentFolder() const { return root; }

    // None where there is nothing: paths may come from servers and other players. Throws when the file is broken.
    template<class T>
    std::shared_ptr<T> load(std::string_view path) {
        return std::static_pointer_cast<T>(load(typeOf<T>(), path));
    }
    std::shared_ptr<void> load(const TypeInfo& type, std::string_view path);
    // Ends in a later frame, also with none; a broken file is logged.
    template<class T>
    Task<std::shared_ptr<T>> loadAsync(std::string_view path) {
        return as<T>(loadAsync(typeOf<T>(), path));
    }
    Task<std::shared_ptr<void>> loadAsync(const TypeInfo& type, std::string_view path);
    template<class T>
    bool exists(std::string_view path) {
        return find(loaderOf(typeOf<T>()), path).has_value();
    }
    std::optional<ResourceFile> find(const ResourceLoader& loader, std::string_view path);
    // The paths of all there is of that type, in alphabetical order.
    std::vector<std::string> list(const ResourceLoader& loader);
    std::vector<std::string> list(const TypeInfo& type) { return list(loaderOf(type)); }
    template<class T>
    std::vector<std::string> list() {
        return list(typeOf<T>());
    }

    Task<> unloadUnused();

    // For tests: asynchronous loads wait until they are let go one by one.
    void hold(bool held);
    std::vector<std::string> heldLoads() const;  // their paths, the oldest first
    void release(std::string_view path);         // throws when none waits for it

private:
    static const ResourceLoader& loaderOf(const TypeInfo& type);
    static std::shared_ptr<void> read(const TypeInfo& type, const ResourceFile& file);

    struct Held {
        std::string path;
        CompletionSource<> go;
    };
    using Key = std::pair<const TypeInfo*, std::string>;

    template<class T>
    static Task<std::shared_ptr<T>> as(Task<std::shared_ptr<void>> loaded) {
        co_return std::static_pointer_cast<T>(co_await loaded);
    }
    static Task<std::shared_ptr<void>> loadLater(const TypeInfo* type, std::string path);
    Task<> permit(const std::string& path);
    void scan();
    void addFile(std::string name);
    void addFamily(const std::string& name);

    std::string root;
    std::unordered_map<std::string, std::vector<std::string>> files;  // by lower-case path: as they stand in the folder
    std::unordered_map<std::string, std::shared_ptr<const std::string>> familyTexts;  // by those names
    std::map<Key, std::weak_ptr<void>> loaded;
    std::map<Key, Task<std::shared_ptr<void>>> loading;
    std::vector<Held> held;
    bool isHolding = false;
};

// The resources of the running application.
Resources& resources();
