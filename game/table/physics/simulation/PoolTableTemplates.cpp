/*
 * Looks up table templates by size, with fallbacks for sizes that have none, and replaces them.
 */
#include "game/table/physics/simulation/PoolTableTemplates.h"

#include <algorithm>
#include <stdexcept>

// The reference points into the list, so a later addTemplate can leave it dangling.
const std::string& PoolTableTemplates::getTemplate(int size) const {
    for (const int wanted : {size, 8}) {
        const auto found = std::ranges::find(templates, wanted, &TableTemplate::size);
        if (found != templates.end()) return found->text;
    }
    if (templates.empty()) throw std::out_of_range("there are no table templates");
    return templates.front().text;
}

void PoolTableTemplates::addTemplate(int size, std::string text) {
    const auto old = std::ranges::find(templates, size, &TableTemplate::size);
    // A replaced table moves to the end, which can change the first one, the last fallback.
    if (old != templates.end()) templates.erase(old);
    templates.push_back({std::move(text), size});
}
