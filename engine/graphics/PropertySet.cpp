/*
 * Stores shader values under small numbers that stand for names. propertyId() hands out the
 * numbers from one table behind a mutex, while each PropertySet keeps its entries in a vector
 * sorted by id, so that they can be found by binary search. The getters go through the virtual
 * find(), so a derived class can answer with further values. The sets, the globals and the global
 * keywords have no lock here.
 */
#include "engine/graphics/PropertySet.h"

#include <algorithm>
#include <deque>
#include <map>
#include <mutex>
#include <set>

#include "engine/base/PerRun.h"
#include "engine/graphics/PropertyValue.h"
#include "engine/graphics/Texture.h"
#include "engine/math/Numbers.h"

namespace {

// The two containers change together: names[id] is the text that ids maps to id. Nothing is
// removed, so an id stays valid once given.
struct Names {
    std::mutex mutex;
    std::map<std::string, PropertyId, std::less<>> ids;
    std::deque<std::string> names;  // a deque: handed-out references stay valid
};

Names& names() {
    static Names instance;
    return instance;
}

PerRun<PropertySet> globals;
PerRun<std::set<std::string, std::less<>>> globalKeywords;

// A missing value and one of another type give the same result, an empty T.
template<class T>
T valueAs(const PropertyValue* value) {
    const T* found = value ? std::get_if<T>(value) : nullptr;
    return found ? *found : T();
}

}  // namespace

// The lock spans both search and insertion, so two threads can't give one name two numbers. The
// first name gets 0, the next new one 1.
PropertyId propertyId(std::string_view name) {
    Names& known = names();
    const std::lock_guard lock(known.mutex);
    if (const auto found = known.ids.find(name); found != known.ids.end()) return found->second;
    const PropertyId id = static_cast<PropertyId>(known.names.size());
    known.names.emplace_back(name);
    known.ids.emplace(name, id);
    return id;
}

const std::string& propertyName(PropertyId id) {
    Names& known = names();
    const std::lock_guard lock(known.mutex);
    // Throws std::out_of_range for an id that was never handed out; a negative one turns into a
    // huge index.
    return known.names.at(static_cast<std::size_t>(id));
}

// Defaulted here, where PropertySet::Entry is complete: copying or destroying the vector needs its
// definition, which the header lacks.
PropertySet::PropertySet() = default;
PropertySet::PropertySet(const PropertySet& other) = default;
PropertySet& PropertySet::operator=(const PropertySet& other) = default;
PropertySet::~PropertySet() = default;

const PropertyValue* PropertySet::findOwn(PropertyId id) const {
    const auto at = std::ranges::lower_bound(entries, id, {}, &Entry::id);
    return at != entries.end() && at->id == id ? &at->value : nullptr;
}

// Inserting at the lower bound keeps the order that findOwn() relies on: 7 goes between 5 and 9.
// An existing value is replaced even by one of another type. Pointers from findOwn() may go stale
// here.
void PropertySet::set(PropertyId id, PropertyValue value) {
    const auto at = std::ranges::lower_bound(entries, id, {}, &Entry::id);
    if (at != entries.end() && at->id == id)
        at->value = std::move(value);
    else
        entries.insert(at, {id, std::move(value)});
}

void PropertySet::remove(PropertyId id) {
    std::erase_if(entries, [id](const Entry& entry) { return entry.id == id; });
}

void PropertySet::clear() { entries.clear(); }
bool PropertySet::isEmpty() const { return entries.empty(); }

void PropertySet::setFloat(PropertyId id, float value) { set(id, value); }
void PropertySet::setInt(PropertyId id, int value) { set(id, value); }
void PropertySet::setVector(PropertyId id, Vec4 value) { set(id, value); }
void PropertySet::setColor(PropertyId id, Color value) { set(id, value); }
void PropertySet::setMatrix(PropertyId id, const Matrix4& value) { set(id, value); }
void PropertySet::setTexture(PropertyId id, std::shared_ptr<Texture> value) { set(id, std::move(value)); }
void PropertySet::setFloatArray(PropertyId id, std::vector<float> value) { set(id, std::move(value)); }
void PropertySet::setVectorArray(PropertyId id, std::vector<Vec4> value) { set(id, std::move(value)); }
void PropertySet::setMatrixArray(PropertyId id, std::vector<Matrix4> value) { set(id, std::move(value)); }

float PropertySet::getFloat(PropertyId id) const {
    const PropertyValue* value = find(id);
    if (value && std::holds_alternative<int>(*value)) return static_cast<float>(std::get<int>(*value));
    return valueAs<float>(value);
}

int PropertySet::getInt(PropertyId id) const {
    const PropertyValue* value = find(id);
    // A plain cast of a float beyond the range of int would be undefined.
    if (value && std::holds_alternative<float>(*value)) return saturatedInt(std::get<float>(*value));
    return valueAs<int>(value);
}

Vec4 PropertySet::getVector(PropertyId id) const {
    const PropertyValue* value = find(id);
    if (const Color* color = value ? std::get_if<Color>(value) : nullptr)
        return {color->r, color->g, color->b, color->a};
    return valueAs<Vec4>(value);
}

Color PropertySet::getColor(PropertyId id) const {
    const Vec4 value = getVector(id);
    return {value.x, value.y, value.z, value.w};
}

std::shared_ptr<Texture> PropertySet::getTexture(PropertyId id) const {
    auto texture = valueAs<std::shared_ptr<Texture>>(find(id));
    return texture && texture->isReleased() ? nullptr : texture;
}

std::vector<Vec4> PropertySet::getVectorArray(PropertyId id) const { return valueAs<std::vector<Vec4>>(find(id)); }

PropertySet& globalProperties() { return *globals; }

// A keyword is on while its name is in the set, so repeated calls change nothing.
void setGlobalKeyword(std::string_view name, bool on) {
    if (on)
        globalKeywords->emplace(name);
    else if (const auto found = globalKeywords->find(name); found != globalKeywords->end())
        globalKeywords->erase(found);
}

bool isGlobalKeywordOn(std::string_view name) { return globalKeywords->contains(name); }
