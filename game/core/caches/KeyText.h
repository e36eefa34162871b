// A key of a cache as messages show it.
#pragma once
#include <string>

template<class K>
std::string keyText(const K& key) {
    if constexpr (std::is_convertible_v<const K&, std::string>) {
        return key;
    } else if constexpr (requires { std::to_string(key); }) {
        return std::to_string(key);
    } else if constexpr (requires { key.first, key.second; }) {
        return keyText(key.first) + ", " + keyText(key.second);
    } else {
        return "?";
    }
}
