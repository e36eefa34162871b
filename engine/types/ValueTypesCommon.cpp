/*
 * Gives each kind of value its way to be read from text, written, copied and compared through
 * untyped pointers, so that callers need no static type. Containers, optionals and pointers find
 * the places of their parts and pass each on to the type object of the part, which makes nested
 * values a matter of recursion through the reader, the writer or the copier. The reader works in
 * two modes: when in.templates() is set, tuples may stand in parentheses and paths name assets and
 * objects, otherwise the input is treated as plain JSON. The copier is handed down unchanged until
 * a reference or an event uses it to find counterparts.
 */
#include <cmath>
#include <cstring>

#include "engine/base/WiredCalls.h"
#include "engine/data/Base64.h"
#include "engine/data/Utf.h"
#include "engine/types/SpecialType.h"
#include "engine/types/TemplateValues.h"
#include "engine/types/ValueTypes.h"

namespace {

// Steps in bytes because the item type is unknown here: with size 12, index 3 lies 36 bytes after
// first.
const void* itemAt(const void* first, std::size_t size, std::size_t index) {
    return static_cast<const std::byte*>(first) + size * index;
}
void* itemAt(void* first, std::size_t size, std::size_t index) { return static_cast<std::byte*>(first) + size * index; }

}  // namespace

// ---- plain values ----

template<class T>
void PlainType<T>::read(void* value, JsonReader& in) const {
    T& target = *static_cast<T*>(value);
    if constexpr (std::is_same_v<T, bool>) {
        target = in.boolean();
    } else if constexpr (std::is_same_v<T, std::string>) {
        target = in.text();
    } else {
        target = in.number<T>();
    }
}

template<class T>
void PlainType<T>::write(const void* value, JsonWriter& out) const {
    const T& given = *static_cast<const T*>(value);
    if constexpr (std::is_same_v<T, bool>) {
        out.boolean(given);
    } else if constexpr (std::is_same_v<T, std::string>) {
        out.text(given);
    } else {
        out.number(+given);  // small integers as int
    }
}

template<class T>
void PlainType<T>::copy(void* to, const void* from, const Copier&) const {
    *static_cast<T*>(to) = *static_cast<const T*>(from);
}

// Uses the == of T, so a float or double that is NaN differs from itself, while 0.0 and -0.0 are
// the same.
template<class T>
bool PlainType<T>::same(const void* a, const void* b) const {
    return *static_cast<const T*>(a) == *static_cast<const T*>(b);
}

template<class T>
std::string PlainType<T>::title() const {
    if constexpr (std::is_same_v<T, bool>) return "true or false";
    if constexpr (std::is_same_v<T, std::string>) return "text";
    return std::is_floating_point_v<T> ? "a number" : "a whole number";
}

// The members are defined in this source file, so a plain type can be linked elsewhere only if it
// is listed here. C++ treats char, signed char and unsigned char as three types, and long and long
// long as two even where their sizes agree, hence the separate lines.
template class PlainType<bool>;
template class PlainType<char>;
template class PlainType<signed char>;
template class PlainType<unsigned char>;
template class PlainType<short>;
template class PlainType<unsigned short>;
template class PlainType<int>;
template class PlainType<unsigned>;
template class PlainType<long>;
template class PlainType<unsigned long>;
template class PlainType<long long>;
template class PlainType<unsigned long long>;
template class PlainType<float>;
template class PlainType<double>;
template class PlainType<std::string>;

// Takes an object with names in whatever order, or a list in the order of names. Floats that the
// input does not mention keep their former values, so the caller must have initialised them. The
// minimum in needed applies only to the list form; an object may leave out every name.
void FloatsType::read(void* value, JsonReader& in) const {
    float* const floats = static_cast<float*>(value);
    const char bracket = in.peek();
    if (bracket == '{') {
        for (bool more = in.open('{'); more; more = in.another('}')) {
            const std::string_view key = in.key();
            int i = 0;
            while (i < count && !equalWithoutCase(names[i], key)) ++i;
            // Unknown names are skipped together with their values. The cast gives both arms of
            // the conditional the type void, as the language demands when one of them is void.
            i < count ? void(floats[i] = in.number<float>()) : in.skip();
        }
        return;
    }
    // Parentheses count as a tuple only in templates; elsewhere they fail like any other
    // unexpected character.
    const bool isTuple = in.templates() && bracket == '(';
    if (!isTuple && bracket != '[') in.fail("expected " + title() + ", found " + in.found());
    int i = 0;
    for (bool more = in.open(bracket); more; more = in.another(isTuple ? ')' : ']')) {
        // Checked before the store, so i stays below count. This relies on fail not returning, as
        // do the other checks in these readers.
        if (i == count) in.fail("expected " + title() + ", found more numbers");
        floats[i++] = in.number<float>();
    }
    if (i < needed) in.fail("expected " + title() + ", found fewer numbers");
}

// Writes the object form with all count names, even where a list with fewer numbers was read.
void FloatsType::write(const void* value, JsonWriter& out) const {
    out.open('{');
    for (int i = 0; i < count; ++i) {
        out.item();
        out.text(names[i]);
        out.raw(out.settings().indent ? ": " : ":");
        out.number(static_cast<const float*>(value)[i]);
    }
    out.close('}');
}

void FloatsType::copy(void* to, const void* from, const Copier&) const { std::memcpy(to, from, count * sizeof(float)); }

bool FloatsType::same(const void* a, const void* b) const {
    return std::equal(static_cast<const float*>(a), static_cast<const float*>(a) + count, static_cast<const float*>(b));
}

// ---- enums ----

std::int64_t EnumType::get(const void* value) const {
    std::int64_t number = 0;
    std::memcpy(&number, value, size);  // little-endian, as all our platforms are
    // Shifting up and back down copies the sign bit into the unused upper bits. For a signed enum
    // of one byte holding 0xFF, number is 255 and unused is 56, and the two shifts turn it into
    // -1. Unsigned enums keep the zeros that number started with.
    const int unused = 64 - 8 * static_cast<int>(size);
    if (isSigned) return number << unused >> unused;
    return number;
}

// Stores just the low bytes: 300 put into an enum of one byte becomes 44.
void EnumType::set(void* value, std::int64_t number) const { std::memcpy(value, &number, size); }

// The order of adding matters: when entries share a value, nameOf gives the first, and
// EnumType::write tries flags in this order.
void EnumNames::add(std::string_view name, std::int64_t value) { entries.push_back({name, value}); }

std::string_view EnumNames::nameOf(std::int64_t value) const {
    for (const Entry& entry : entries) {
        if (entry.value == value) return entry.name;
    }
    // A default view has a null data(), by which EnumType::write tells a value without a name from
    // one whose name is empty.
    return {};
}

// An exact match wins over the whole list before case is ignored, so names that differ only in
// case can still be told apart.
std::optional<std::int64_t> EnumNames::find(std::string_view name) const {
    for (const Entry& entry : entries) {
        if (entry.name == name) return entry.value;
    }
    for (const Entry& entry : entries) {
        if (equalWithoutCase(entry.name, name)) return entry.value;
    }
    return std::nullopt;
}

std::string EnumNames::choices() const {
    std::string all;
    for (const Entry& entry : entries) {
        if (!all.empty()) all += ' ';
        all += entry.name.empty() ? "\"\"" : entry.name;
    }
    return all;
}

std::string EnumType::title() const { return "one of " + names().choices(); }

void EnumType::read(void* value, JsonReader& in) const {
    const char first = in.peek();
    if (first == '-' || (first >= '0' && first <= '9')) {
        // In templates a text that begins with a digit or minus is looked up as a name first, and
        // is taken as a number further down only if no name fits.
        if (!in.templates()) return set(value, in.number<std::int64_t>());
    }
    const std::size_t start = in.position();
    const std::string_view text = in.text();
    if (const auto found = names().find(text)) return set(value, *found);
    // Flags may be joined by commas: with entries of value 1 and 2, both names together give 3.
    // One unknown part rejects the whole text. An empty text that is not itself a name skips the
    // loop and gives 0.
    if (names().areFlags) {
        std::int64_t all = 0;
        bool areKnown = true;
        for (std::size_t from = 0; from < text.size() && areKnown;) {
            // Without a further comma, find gives npos, and min turns that into the end of the
            // text, so the last part is cut like the others.
            const std::size_t comma = std::min(text.find(',', from), text.size());
            std::string_view part = text.substr(from, comma - from);
            while (part.starts_with(' ')) part.remove_prefix(1);
            while (part.ends_with(' ')) part.remove_suffix(1);
            const auto found = names().find(part);
            areKnown = found.has_value();
            all |= found.value_or(0);
            from = comma + 1;
        }
        if (areKnown) return set(value, all);
    }
    // The text is only a view, so its characters are kept in a string of their own before the
    // reader moves back.
    const std::string unknown(text);
    in.goBackTo(start);
    if (unknown.find_first_not_of("-0123456789") == std::string::npos && !unknown.empty()) {
        return set(value, in.number<std::int64_t>());  // a number in quotes, as in the keys of maps
    }
    in.fail("there is no value \"" + unknown + "\"; there are: " + names().choices());
}

void EnumType::write(const void* value, JsonWriter& out) const {
    const std::int64_t number = get(value);
    if (!out.settings().enumsAsNames) return out.number(number);
    const EnumNames& known = names();
    const std::string_view name = known.nameOf(number);
    // A name for the whole value, such as one for a combination of flags, is preferred to a list
    // of single flags.
    if (name.data()) return out.text(name);
    std::string all;
    std::int64_t left = number;
    if (known.areFlags) {
        for (const EnumNames::Entry& entry : known.entries) {
            // Takes an entry only if all its bits are still left, then removes them, so no bit is
            // named twice. Entries of value 0 would match everything and are passed over. With
            // entries 1, 2 and 4, the value 5 becomes the first and third names.
            if (!entry.value || (left & entry.value) != entry.value) continue;
            left &= ~entry.value;
            all += all.empty() ? "" : ", ";
            all += entry.name;
        }
    }
    // Bits without a name would be lost in the text, so the plain number is written instead: with
    // entries 1, 2 and 4, the value 9 leaves 8 over and comes out as 9. A 0 without a name ends
    // here too.
    if (all.empty() || left) return out.number(number);
    out.text(all);
}

void EnumType::copy(void* to, const void* from, const Copier&) const { std::memcpy(to, from, size); }
bool EnumType::same(const void* a, const void* b) const { return !std::memcmp(a, b, size); }

// ---- containers ----

void ListType::read(void* list, JsonReader& in) const {
    clear(list);
    // Each place from append is filled before the next append, so it need not stay valid when the
    // list grows.
    for (bool more = in.open('['); more; more = in.another(']')) in.value(item, append(list));
}

void ListType::write(const void* list, JsonWriter& out) const {
    const Items all = items(list);
    out.open('[');
    for (std::size_t i = 0; i < all.count; ++i) {
        out.item();
        out.value(item, itemAt(all.first, itemSize, i));
    }
    out.close(']');
}

void ListType::copy(void* to, const void* from, const Copier& copier) const {
    // Without this, copying a list onto itself would clear the source before its items are read.
    if (to == from) return;
    clear(to);
    const Items all = items(from);
    for (std::size_t i = 0; i < all.count; ++i) item.copy(append(to), itemAt(all.first, itemSize, i), copier);
}

bool ListType::same(const void* a, const void* b) const {
    const Items left = items(a), right = items(b);
    if (left.count != right.count) return false;
    for (std::size_t i = 0; i < left.count; ++i) {
        if (!item.same(itemAt(left.first, itemSize, i), itemAt(right.first, itemSize, i))) return false;
    }
    return true;
}

// The size is fixed, so surplus items fail, while a shorter input leaves the remaining items as
// they were.
void ArrayType::read(void* list, JsonReader& in) const {
    std::size_t i = 0;
    for (bool more = in.open('['); more; more = in.another(']')) {
        if (i == count) in.fail("there are more items than " + std::to_string(count));
        in.value(item, itemAt(list, itemSize, i++));
    }
}

void ArrayType::write(const void* list, JsonWriter& out) const {
    out.open('[');
    for (std::size_t i = 0; i < count; ++i) {
        out.item();
        out.value(item, itemAt(list, itemSize, i));
    }
    out.close(']');
}

void ArrayType::copy(void* to, const void* from, const Copier& copier) const {
    for (std::size_t i = 0; i < count; ++i) item.copy(itemAt(to, itemSize, i), itemAt(from, itemSize, i), copier);
}

bool ArrayType::same(const void* a, const void* b) const {
    for (std::size_t i = 0; i < count; ++i) {
        if (!item.same(itemAt(a, itemSize, i), itemAt(b, itemSize, i))) return false;
    }
    return true;
}

// Each position has a type of its own and place finds its address. As with arrays, surplus items
// fail and missing ones keep their old values. Parentheses are accepted only in templates, and
// write puts out brackets in either case.
void TupleType::read(void* tuple, JsonReader& in) const {
    const bool isTuple = in.templates() && in.peek() == '(';
    std::size_t i = 0;
    for (bool more = in.open(isTuple ? '(' : '['); more; more = in.another(isTuple ? ')' : ']')) {
        if (i == types.size()) in.fail("there are more items than " + std::to_string(types.size()));
        in.value(*types[i], place(tuple, i));
        ++i;
    }
}

void TupleType::write(const void* tuple, JsonWriter& out) const {
    out.open('[');
    for (std::size_t i = 0; i < types.size(); ++i) {
        out.item();
        out.value(*types[i], place(tuple, i));
    }
    out.close(']');
}

void TupleType::copy(void* to, const void* from, const Copier& copier) const {
    for (std::size_t i = 0; i < types.size(); ++i) types[i]->copy(place(to, i), place(from, i), copier);
}

bool TupleType::same(const void* a, const void* b) const {
    for (std::size_t i = 0; i < types.size(); ++i) {
        if (!types[i]->same(place(a, i), place(b, i))) return false;
    }
    return true;
}

// Without an item type this is a set of keys, read from a list; with one it is a map, read from an
// object. The old entries are dropped first in both cases.
void KeyedType::read(void* map, JsonReader& in) const {
    clear(map);
    if (!item) {
        for (bool more = in.open('['); more; more = in.another(']')) {
            insert(map, [&](void* to) { in.value(key, to); });
        }
        return;
    }
    for (bool more = in.open('{'); more; more = in.another('}')) {
        // insert has the key read through the callback and returns the place of the value. The key
        // has to be taken from the reader first, as it comes before its value in the text.
        void* const value = insert(map, [&](void* to) { in.key(key, to); });
        in.value(*item, value);
    }
}

void KeyedType::write(const void* map, JsonWriter& out) const {
    out.open(item ? '{' : '[');
    each(map, [&](const void* one, const void* value) {
        if (item) {
            out.key(key, one);
            out.value(*item, value);
        } else {
            out.item();
            out.value(key, one);
        }
    });
    out.close(item ? '}' : ']');
}

void KeyedType::copy(void* to, const void* from, const Copier& copier) const {
    if (to == from) return;
    clear(to);
    each(from, [&](const void* one, const void* value) {
        void* const place = insert(to, [&](void* copied) { key.copy(copied, one, copier); });
        if (item) item->copy(place, value, copier);
    });
}

// Order plays no part: with equal counts and unique keys, it is enough to find each key of a in b
// and compare the values. The callback cannot stop the walk, so after a difference it just returns
// at once.
bool KeyedType::same(const void* a, const void* b) const {
    bool result = count(a) == count(b);
    each(a, [&](const void* one, const void* value) {
        if (!result) return;
        const auto [exists, other] = find(b, one);
        result = exists && (!item || item->same(value, other));
    });
    return result;
}

// ---- what may be absent ----

void OptionalType::read(void* value, JsonReader& in) const { in.value(item, make(value)); }
// get gives null for an absent value, and the writer receives that null as it is.
void OptionalType::write(const void* value, JsonWriter& out) const { out.value(item, get(value)); }

void OptionalType::copy(void* to, const void* from, const Copier& copier) const {
    if (to == from) return;
    if (const void* given = get(from)) {
        item.copy(make(to), given, copier);
    } else {
        reset(to);
    }
}

bool OptionalType::same(const void* a, const void* b) const {
    const void *left = get(a), *right = get(b);
    // With one or both sides absent, comparing the pointers suffices: they are equal only if both
    // are null.
    return left && right ? item.same(left, right) : left == right;
}

// A void pointer cannot be deleted, so the shared pointer carries destroy to run when the last
// owner lets go. By the rules of shared_ptr it also runs for a null object.
std::shared_ptr<void> shareObject(void* object, void (*destroy)(void*)) { return {object, destroy}; }

// Builds and fills a new object before set stores it, so the pointer does not see one that is half
// read.
void PointerType::read(void* value, JsonReader& in) const {
    if (item.kind != ValueKind::record) {
        std::shared_ptr<void> object = make();
        in.value(item, object.get());
        return set(value, std::move(object));
    }
    const TypeInfo& declared = static_cast<const TypeInfo&>(item);
    // In templates anything but an object in braces is the path of an asset. Only a bare none
    // means null; in quotes it is an ordinary path, which is why the quote is looked at before
    // text() consumes it.
    if (in.templates() && in.peek() != '{') {
        const bool isQuoted = in.peek() == '"';
        const std::string path(in.text());
        return set(value, !isQuoted && path == "none" ? nullptr : in.templates()->asset(path, declared));
    }
    // The input may select another type than the declared one, and then that type creates and
    // reads the object. If nothing could be created, the declared type reports the failure.
    const TypeInfo* const type = declared.typeToRead(in);
    std::shared_ptr<void> object = type == &declared ? make() : type->create();
    if (!object) declared.failWithoutVariant(in);
    in.value(*type, object.get());
    set(value, std::move(object));
}

void PointerType::write(const void* value, JsonWriter& out) const {
    // An object whose own type differs from the declared one is written through its own type.
    // Without an own type, or with the same one, the declared type serves.
    const TypeInfo* own = ownType(value);
    if (!own || own == &item) return out.value(item, get(value));
    if (out.settings().typeNames == TypeNames::whenDifferent) return own->writeMembers(get(value), out, true);
    out.value(*own, get(value));
}

// ---- references, events and pointers ----

void ReferenceType::read(void* reference, JsonReader& in) const {
    if (!in.templates()) return in.skip();
    const bool isQuoted = in.peek() == '"';
    const std::string path(in.text());
    if (!isQuoted && path == "none") return void(set(reference, nullptr));
    Owner* const object = in.templates()->reference(path, *this);
    if (!object || !set(reference, object)) in.fail(path + " has no " + target.title());
}

void ReferenceType::write(const void*, JsonWriter& out) const { out.null(); }

void ReferenceType::copy(void* to, const void* from, const Copier& copier) const {
    Owner* const original = get(from);
    Owner* const copied = original ? copier.counterpart(original) : nullptr;
    // A reference to an object that has a counterpart is pointed at that counterpart. If the
    // copier returns the original, the reference is null, or set refuses the counterpart, the
    // reference is taken over unchanged.
    if (copied == original || !set(to, copied)) assign(to, from);
}

void EventType::read(void*, JsonReader& in) const {
    if (in.templates()) in.fail("an event is wired with ->");
    in.skip();
}
void EventType::write(const void*, JsonWriter& out) const { out.null(); }
void EventType::copy(void* to, const void* from, const Copier& copier) const {
    wired(to).copyFrom(wired(const_cast<void*>(from)), copier);  // which only looks at it
}

void PlainPointerType::read(void*, JsonReader& in) const { in.fail("expected nothing: a pointer has no text form"); }
void PlainPointerType::write(const void*, JsonWriter& out) const { out.null(); }
// Copies the address alone, so both pointers lead to the same object and nothing is said about who
// owns it.
void PlainPointerType::copy(void* to, const void* from, const Copier&) const { std::memcpy(to, from, sizeof(void*)); }
bool PlainPointerType::same(const void* a, const void* b) const { return !std::memcmp(a, b, sizeof(void*)); }

// ---- flags and bytes ----

template<>
struct SpecialForm<std::vector<bool>> {
    static std::string title() { return "a list"; }
    static void read(std::vector<bool>& flags, JsonReader& in) {
        flags.clear();
        // A null in the list counts as false, and boolean() is then not called.
        for (bool more = in.open('['); more; more = in.another(']')) flags.push_back(!in.null() && in.boolean());
    }
    static void write(const std::vector<bool>& flags, JsonWriter& out) {
        out.open('[');
        for (const bool flag : flags) {
            out.item();
            out.boolean(flag);
        }
        out.close(']');
    }
};

template<>
struct SpecialForm<Bytes> {
    static std::string title() { return "bytes as Base64"; }
    static void read(Bytes& bytes, JsonReader& in) { bytes = fromBase64(in.text()); }
    static void write(const Bytes& bytes, JsonWriter& out) { out.text(base64(bytes)); }
};

// These follow the specialisations of SpecialForm, because a specialisation must be declared
// before the first use that would instantiate it.
template class SpecialType<std::vector<bool>>;
template class SpecialType<Bytes>;
