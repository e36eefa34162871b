// Keeps what was fetched from the server. Who asks for a key gets a promise: of the value that is here, of the request
// that is under way, or of a new one.
//
//     guildInfoCache = CacheBuilder<std::string, std::shared_ptr<GuildInfo>>()
//                          .setMaxTimeToLive(Duration::fromMinutes(5))
//                          .setMaxEntries(16)
//                          .setValueLoader([this](const std::string& id, auto promise) { fetch(id, promise); })
//                          .build();
#pragma once
#include <algorithm>
#include <unordered_map>

#include "game/core/caches/BatchLoader.h"
#include "game/core/time/TimeUtil.h"

template<class K, class V>
class ICache : public Owner {
public:
    // A null value counts as not found.
    virtual Promise<V> get(const K& key) = 0;
    virtual void invalidate(const K& key) = 0;
    // For a value that came by another way. It gets no time to live of its own: that of the value
    // before it goes on, if it had one. One that is being loaded replaces it when it comes.
    virtual void set(const K& key, V value) = 0;
};

// Settles the promise, at once or later.
template<class K, class V>
using ValueLoaderFxn = std::function<void(const K& key, Promise<V> promise)>;

template<class K, class V>
struct CacheSettings {
    ValueLoaderFxn<K, V> load;  // none: only `set` fills the cache
    std::function<Duration(const K&, const V&)> maxTimeToLive;
    int maxEntries = 0;  // 0: no limit
};

template<class K, class V>
class GenericCache final : public ICache<K, V> {
public:
    explicit GenericCache(CacheSettings<K, V> settings) : settings(std::move(settings)) {}

    Promise<V> get(const K& key) override {
        auto entry = find(key);
        if (!entry && !settings.load) return notFound(key, " and no loader was specified");
        if (!entry) entry = add(key);
        entry->lastAccess = ++accesses;
        if (!entry->isUsable()) return load(key, entry);
        if constexpr (requires(const V& value) { value == nullptr; })
            if (!entry->promise->isPending() && entry->promise->value() == nullptr) return notFound(key, "");
        return *entry->promise;
    }

    void invalidate(const K& key) override { entries.erase(key); }

    void set(const K& key, V value) override {
        auto entry = find(key);
        if (!entry) entry = add(key);
        entry->lastAccess = ++accesses;
        entry->promise = Promise<V>::resolved(std::move(value));
    }

private:
    struct Entry {
        std::optional<Promise<V>> promise;
        std::optional<Instant> expiry;
        uint64_t lastAccess = 0;

        bool isUsable() const {
            return promise && promise->state() != PromiseState::rejected &&
                   !(expiry && *expiry <= TimeUtil::systemNow());
        }
    };
    using EntryPointer = std::shared_ptr<Entry>;

    EntryPointer find(const K& key) const {
        const auto found = entries.find(key);
        return found == entries.end() ? nullptr : found->second;
    }
    EntryPointer add(const K& key) {
        makeRoom();
        return entries[key] = std::make_shared<Entry>();
    }

    // A full cache loses a quarter of its entries at once, those that were not asked for the longest time.
    void makeRoom() {
        const int count = static_cast<int>(entries.size());
        if (settings.maxEntries <= 0 || count < settings.maxEntries) return;
        std::vector<std::pair<uint64_t, K>> byAge;
        for (const auto& [key, entry] : entries) byAge.emplace_back(entry->lastAccess, key);
        const auto surplus = byAge.begin() + std::max(1, count - settings.maxEntries + settings.maxEntries / 4);
        const auto isOlder = [](const auto& a, const auto& b) { return a.first < b.first; };
        std::nth_element(byAge.begin(), surplus - 1, byAge.end(), isOlder);
        std::for_each(byAge.begin(), surplus, [this](const auto& old) { entries.erase(old.second); });
    }

    Promise<V> load(const K& key, const EntryPointer& entry) {
        const Promise<V> promise(*this);
        entry->promise = promise;
        entry->expiry.reset();
        promise.done(
            *this,
            [this, key, weakEntry = std::weak_ptr<Entry>(entry)](const V& value) {
                const EntryPointer entry = weakEntry.lock();
                if (!entry) return;  // invalidated or pushed out meanwhile
                entry->promise = Promise<V>::resolved(value);
                if (settings.maxTimeToLive) entry->expiry = TimeUtil::systemNow() + settings.maxTimeToLive(key, value);
            },
            [] {});  // whoever asked is told
        try {
            settings.load(key, promise);
        } catch (...) {
            promise.reject(std::current_exception());
        }
        return promise;
    }

    static Promise<V> notFound(const K& key, const char* why) {
        return Promise<V>::rejected(
            std::make_exception_ptr(Exception("Value not found for key " + keyText(key) + why)));
    }

    const CacheSettings<K, V> settings;
    std::unordered_map<K, EntryPointer> entries;
    uint64_t accesses = 0;
};

template<class K, class V>
class CacheBuilder {
public:
    // Without it a value stays until it is invalidated.
    CacheBuilder& setMaxTimeToLive(Duration duration) {
        return setMaxTimeToLiveFxn([duration](const K&, const V&) { return duration; });
    }
    CacheBuilder& setMaxTimeToLiveFxn(std::function<Duration(const K&, const V&)> function) {
        settings.maxTimeToLive = std::move(function);
        return *this;
    }
    CacheBuilder& setMaxEntries(int maxEntries) {
        settings.maxEntries = maxEntries;
        return *this;
    }
    CacheBuilder& setValueLoader(ValueLoaderFxn<K, V> valueLoader) {
        if (settings.load) throw Exception("ValueLoader and BatchLoader are mutually exclusive");
        settings.load = std::move(valueLoader);
        return *this;
    }
    // The delay is in seconds.
    CacheBuilder& setBatchLoader(BatchLoaderFxn<K, V> batchLoader, float maxBatchDelay, int maxBatchItems) {
        const auto loader = makeOwner<BatchLoader<K, V>>(std::move(batchLoader), maxBatchDelay, maxBatchItems);
        return setValueLoader([loader](const K& key, Promise<V> promise) { loader->load(key, promise); });
    }
    std::shared_ptr<ICache<K, V>> build() { return makeOwner<GenericCache<K, V>>(std::move(settings)); }

private:
    CacheSettings<K, V> settings;
};
