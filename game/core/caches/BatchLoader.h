// Gathers the keys that are asked for within a short time, so that one request serves them all.
#pragma once
#include <functional>
#include <memory>

#include "engine/base/Exception.h"
#include "engine/base/OrderedMap.h"
#include "game/core/caches/KeyText.h"
#include "game/core/tasks/AutoPromiseTimer.h"

// Settles the promise with a value for each key that it could load. Other keys fail.
template<class K, class V>
using BatchLoaderFxn = std::function<void(OrderedSet<K> keys, Promise<OrderedMap<K, V>> promise)>;

template<class K, class V>
class BatchLoader : public Owner {
public:
    // A batch is sent `maxBatchDelay` seconds after its first key, or at once when it has `maxBatchSize` keys.
    BatchLoader(BatchLoaderFxn<K, V> batchLoaderFxn, float maxBatchDelay, int maxBatchSize)
        : loadBatch(std::move(batchLoaderFxn)), maxDelay(maxBatchDelay), maxSize(maxBatchSize) {}

    void load(const K& key, const Promise<V>& promise) {
        if (!pending) {
            pending = std::make_shared<Batch>();
            AutoPromiseTimer::instance()->WaitFor(maxDelay).done(*this, [this, batch = pending] {
                if (batch == pending) send();
            });
        }
        pending->keys.insert(key);
        pending->result.done(
            *this,
            [key, promise](const OrderedMap<K, V>& values) {
                if (const V* const value = values.find(key))
                    promise.resolve(*value);
                else
                    promise.reject(
                        std::make_exception_ptr(Exception("Key not returned in batch for key " + keyText(key))));
            },
            [promise](const std::exception_ptr& failure) { promise.reject(failure); });
        if (static_cast<int>(pending->keys.size()) >= maxSize) send();
    }

    // For who knows that no more keys will come.
    void sendNow() {
        if (pending) send();
    }

private:
    struct Batch {
        OrderedSet<K> keys;
        Promise<OrderedMap<K, V>> result;
    };

    void send() {
        const auto batch = std::exchange(pending, {});  // first: the answer may come at once and ask for more keys
        try {
            loadBatch(batch->keys, batch->result);
        } catch (...) {
            batch->result.reject(std::current_exception());
        }
    }

    const BatchLoaderFxn<K, V> loadBatch;
    const float maxDelay;
    const int maxSize;
    std::shared_ptr<Batch> pending;
};
