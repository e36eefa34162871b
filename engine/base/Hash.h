// Joins values into one number that changes with each of them.
#pragma once
#include <cstddef>
#include <functional>
#include <ranges>
#include <span>
#include <string_view>

class Hash {
public:
    void add(std::size_t number) {
        value = (value ^ number) * 0x9E3779B97F4A7C15u;
        value ^= value >> 32;
    }
    // The bytes of plain values that lie side by side.
    template<std::ranges::contiguous_range Values>
    void add(const Values& values) {
        const auto bytes = std::as_bytes(std::span(values));
        add(std::hash<std::string_view>()({reinterpret_cast<const char*>(bytes.data()), bytes.size()}));
    }

    std::size_t value = 1;
};
