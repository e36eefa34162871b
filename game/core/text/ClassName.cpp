/*
 * Makes readable class names from the compiler's type names, with points in place of double
 * colons.
 */
#include "game/core/text/ClassName.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>

std::string fullClassName(const std::type_info& type) {
    // The demangler allocates its result with malloc, hence free. On failure it gives null, and
    // the raw name is used.
    const std::unique_ptr<char, void (*)(void*)> readable(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                          &std::free);
    std::string name = readable ? readable.get() : type.name();
    for (size_t colons; (colons = name.find("::")) != std::string::npos;) name.replace(colons, 2, ".");
    return name;
}

std::string shortClassName(const std::type_info& type) {
    const std::string name = fullClassName(type);
    // Searches backwards from the first angle bracket, so that points inside template arguments
    // don't count: "a.List<b.Item>" gives "List<b.Item>". Without a bracket the whole name is
    // searched.
    const size_t dot = name.rfind('.', name.find('<'));
    return dot == std::string::npos ? name : name.substr(dot + 1);
}
