// How a handler says no. Whatever its transaction had changed is taken back.
#pragma once
#include <memory>
#include <string>

#include "engine/base/Exception.h"
#include "engine/base/OrderedMap.h"
#include "game/core/errors/ServiceException.h"

namespace server {

class Refusal : public Exception {
public:
    explicit Refusal(std::string code, const std::string& reason = "")
        : Exception(reason.empty() ? code : reason), code(std::move(code)) {}
    ServiceException record() const { return {message(), code, ""}; }

private:
    std::string code;
};

inline void require(bool condition, const char* code) {
    if (!condition) throw Refusal(code);
}

// What a pointer or an optional holds.
template<class Holder>
auto& need(Holder&& holder, const char* code = "NOT_FOUND") {
    require(static_cast<bool>(holder), code);
    return *holder;
}

template<class K, class V>
V& need(const OrderedMap<K, std::shared_ptr<V>>& entries, const std::type_identity_t<K>& key) {
    return need(need(entries.find(key)));
}

}  // namespace server
