// The value types of plain values and containers. `valueType<T>()` gives the one of any type; a new container needs a
// specialisation of ValueTypeOf, a record only a description.
#pragma once
#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <tuple>
#include <vector>

#include "engine/types/TypeInfo.h"

// Gives each supported C++ type one constant ValueType object, through which code that knows only
// a void* can read, write, copy and compare values. valueType<T>() picks the ValueTypeOf
// specialisation at compile time: plain values, small float structs, types with a text form of
// their own, enums, containers, optionals, pointers, references and events, with records as the
// fallback. Container types hold references to the objects of their item types, so nested types
// form a chain of constants, and reading a list goes from the list's object to its item's. The
// non-template bases declare the reading and writing, while the small derived templates only do
// what needs the real C++ type, such as appending an item or finding a key. Records and enums are
// described on first use, not when their objects are set up.
class Curve;
class Duration;
class EnumNames;
class Gradient;
class Instant;
class WiredCalls;
struct Color;
struct Color32;
struct CurveKey;
struct LocalDate;
struct LocalDateTime;
struct OffsetDateTime;
struct Period;
struct Quat;
struct Rect;
struct Vec2;
struct Vec3;
struct Vec4;
// The bare names are enough for the specialisations below. Code that looks inside, such as the
// raise of an EventTypeOf, is instantiated only where such a type is asked for, and there the full
// definition must be known.
template<class... A>
class Event;
template<class T>
class Ref;
template<class K, class V, class Hash>
class OrderedMap;
template<class K, class Hash>
class OrderedSet;

// Defined in TypeDescription.h.
template<class T>
void describeMembers(TypeMembers& members);
template<class E>
void describeEnum(EnumNames& names);

// Any class that has none of the value types below is a record and describes itself.
template<class T>
struct ValueTypeOf {
    // The object holds just the address of the describing function, so taking its address runs no
    // description. That lets a record contain a list of its own class. constinit makes it ready
    // before any dynamic initialisation, so other static objects may refer to it in any order.
    static constinit inline const TypeInfo type{&describeMembers<T>};
};

// const and volatile are dropped first, so `const int` and `int` give the same object and a
// comparison of addresses works as a comparison of types. References are not dropped: strip them
// before asking, as firstValueType does.
template<class T>
constexpr const ValueType& valueType() {
    return ValueTypeOf<std::remove_cv_t<T>>::type;
}

// ---- plain values ----

// bool, numbers and text; its functions stand in the source, once for each of these types.
template<class T>
class PlainType final : public ValueType {
public:
    // The order of the tests counts: bool has to come before the fallback, or it would be an
    // integer like the other arithmetic types that aren't floating-point. char ends there too, so
    // its kind is integer and not text.
    constexpr PlainType()
        : ValueType(std::is_same_v<T, bool>          ? ValueKind::boolean
                    : std::is_same_v<T, std::string> ? ValueKind::text
                    : std::is_floating_point_v<T>    ? ValueKind::real
                                                     : ValueKind::integer) {}
    void read(void* value, JsonReader& in) const override;
    void write(const void* value, JsonWriter& out) const override;
    void copy(void* to, const void* from, const Copier&) const override;
    bool same(const void* a, const void* b) const override;
    std::string title() const override;
};
// Only a gate for the specialisation below. The functions of PlainType have no body in this
// header, so a further type that passes, such as long double, also needs its instantiation in the
// source.
template<class T>
concept PlainValue = std::is_arithmetic_v<T> || std::is_same_v<T, std::string>;
template<PlainValue T>
struct ValueTypeOf<T> {
    static constexpr PlainType<T> type{};
};
// These lines keep every includer from instantiating the class again. long and long long are both
// listed because they are distinct types even where they have the same size, so std::int64_t is
// covered whichever of them it stands for.
extern template class PlainType<bool>;
extern template class PlainType<char>;
extern template class PlainType<signed char>;
extern template class PlainType<unsigned char>;
extern template class PlainType<short>;
extern template class PlainType<unsigned short>;
extern template class PlainType<int>;
extern template class PlainType<unsigned>;
extern template class PlainType<long>;
extern template class PlainType<unsigned long>;
extern template class PlainType<long long>;
extern template class PlainType<unsigned long long>;
extern template class PlainType<float>;
extern template class PlainType<double>;
extern template class PlainType<std::string>;

// Some floats with names: {"x": 1, "y": 2} in JSON, (1, 2) in templates.
class FloatsType final : public ValueType {
public:
    using Names = std::array<std::string_view, 4>;
    // Texts may leave out what comes after the first `needed` ones.
    constexpr FloatsType(std::string_view text, Names names, int count, int needed)
        : ValueType(ValueKind::other), text(text), names(names), count(count), needed(needed) {}
    void read(void* value, JsonReader& in) const override;
    void write(const void* value, JsonWriter& out) const override;
    void copy(void* to, const void* from, const Copier&) const override;
    bool same(const void* a, const void* b) const override;
    std::string title() const override { return std::string(text); }

private:
    // Nothing here tells where a float lies in its struct: there are only the names and how many
    // of them count. The order of the names therefore has to be the order of the struct's members.
    // A Vec2 fills two of the four places in `names` and the others stay empty, so loops have to
    // end at `count`.
    std::string_view text;
    Names names;
    int count, needed;
};
template<>
struct ValueTypeOf<Vec2> {
    static constexpr FloatsType type{"(x, y)", {"x", "y"}, 2, 2};
};
template<>
struct ValueTypeOf<Vec3> {
    static constexpr FloatsType type{"(x, y, z)", {"x", "y", "z"}, 3, 3};
};
template<>
struct ValueTypeOf<Vec4> {
    static constexpr FloatsType type{"(x, y, z, w)", {"x", "y", "z", "w"}, 4, 4};
};
template<>
struct ValueTypeOf<Quat> {
    // The same names and counts as for Vec4, yet an object of its own. The two addresses differ,
    // so a Quat is never taken for a Vec4 where types are compared.
    static constexpr FloatsType type{"(x, y, z, w)", {"x", "y", "z", "w"}, 4, 4};
};
template<>
struct ValueTypeOf<Rect> {
    static constexpr FloatsType type{"(x, y, width, height)", {"x", "y", "width", "height"}, 4, 4};
};
template<>
struct ValueTypeOf<CurveKey> {
    // The one type here with fewer needed floats than it has: 4 and 2. A text such as (0.5, 2)
    // with time and value is enough, and the two tangents may be left out.
    static constexpr FloatsType type{
        "(time, value, inTangent, outTangent)", {"time", "value", "inTangent", "outTangent"}, 4, 2};
};

// Types whose text form is their own: colours as #204060, dates, bytes as Base64, curves and gradients as
// their keys.
template<class T>
class SpecialType final : public ValueType {
public:
    constexpr SpecialType() : ValueType(ValueKind::other) {}
    void read(void* value, JsonReader& in) const override;
    void write(const void* value, JsonWriter& out) const override;
    void copy(void* to, const void* from, const Copier&) const override;
    bool same(const void* a, const void* b) const override;
    std::string title() const override;
};
template<>
struct ValueTypeOf<Color> {
    static constexpr SpecialType<Color> type{};
};
template<>
struct ValueTypeOf<Color32> {
    static constexpr SpecialType<Color32> type{};
};
template<>
struct ValueTypeOf<Curve> {
    static constexpr SpecialType<Curve> type{};
};
template<>
struct ValueTypeOf<Gradient> {
    static constexpr SpecialType<Gradient> type{};
};
template<>
struct ValueTypeOf<Instant> {
    static constexpr SpecialType<Instant> type{};
};
template<>
struct ValueTypeOf<Duration> {
    static constexpr SpecialType<Duration> type{};
};
template<>
struct ValueTypeOf<LocalDate> {
    static constexpr SpecialType<LocalDate> type{};
};
template<>
struct ValueTypeOf<LocalDateTime> {
    static constexpr SpecialType<LocalDateTime> type{};
};
template<>
struct ValueTypeOf<OffsetDateTime> {
    static constexpr SpecialType<OffsetDateTime> type{};
};
template<>
struct ValueTypeOf<Period> {
    static constexpr SpecialType<Period> type{};
};
// A full specialisation wins over the one for std::vector<T> further down. VectorType couldn't
// serve here: std::vector<bool> packs its bits, so it has no data() and no item whose address
// append could return.
template<>
struct ValueTypeOf<std::vector<bool>> {
    static constexpr SpecialType<std::vector<bool>> type{};
};
// Takes bytes away from the general vector type, so they become one text instead of a list of
// numbers. This hits every vector of unsigned char, as std::uint8_t is just another name for it.
template<>
struct ValueTypeOf<std::vector<std::uint8_t>> {
    static constexpr SpecialType<std::vector<std::uint8_t>> type{};
};
extern template class SpecialType<Color>;
extern template class SpecialType<Color32>;
extern template class SpecialType<Curve>;
extern template class SpecialType<Gradient>;
extern template class SpecialType<Instant>;
extern template class SpecialType<Duration>;
extern template class SpecialType<LocalDate>;
extern template class SpecialType<LocalDateTime>;
extern template class SpecialType<OffsetDateTime>;
extern template class SpecialType<Period>;
extern template class SpecialType<std::vector<bool>>;
extern template class SpecialType<std::vector<std::uint8_t>>;

// ---- enums ----

class EnumType final : public ValueType {
public:
    // One class serves all enums, so size and sign are handed in as values. `describe` is only
    // stored here and waits for the first call of names().
    constexpr EnumType(std::size_t size, bool isSigned, void (*describe)(EnumNames&))
        : ValueType(ValueKind::enumeration), size(size), isSigned(isSigned), describe(describe) {}
    void read(void* value, JsonReader& in) const override;
    void write(const void* value, JsonWriter& out) const override;
    void copy(void* to, const void* from, const Copier&) const override;
    bool same(const void* a, const void* b) const override;
    std::string title() const override;

    // The first call builds the table, later ones only load the pointer. The acquire order
    // matters: a thread that sees the pointer must also see the finished table behind it, which a
    // relaxed load wouldn't promise.
    const EnumNames& names() const {
        const EnumNames* known = described.load(std::memory_order_acquire);
        return known ? *known : describeNow();
    }
    // The value behind the pointer is only `size` bytes wide, so both ways go through
    // std::int64_t. The sign decides how it is widened: a single byte 0xFF is -1 for a signed enum
    // and 255 for an unsigned one.
    std::int64_t get(const void* value) const;
    void set(void* value, std::int64_t number) const;

private:
    const EnumNames& describeNow() const;

    std::size_t size;
    bool isSigned;
    void (*describe)(EnumNames&);
    // Mutable because the enum types are reached as constants, while the table is made later. Null
    // means that it hasn't been described yet.
    mutable std::atomic<const EnumNames*> described = nullptr;
};

// The names of an enum's values, in the order of its description.
class EnumNames {
public:
    struct Entry {
        // A view, not a copy: the text must live as long as the table, as a string literal does.
        std::string_view name;
        std::int64_t value;
    };
    std::vector<Entry> entries;
    void add(std::string_view name, std::int64_t value);
    bool areFlags = false;

    // Empty if the value has no name.
    std::string_view nameOf(std::int64_t value) const;
    // The exact name first, then without letter case.
    std::optional<std::int64_t> find(std::string_view name) const;
    std::string choices() const;
};

template<class E>
    requires std::is_enum_v<E>
struct ValueTypeOf<E> {
    // The sign is asked of the underlying type, since std::is_signed_v is false for every enum
    // itself.
    static constinit inline const EnumType type{sizeof(E), std::is_signed_v<std::underlying_type_t<E>>,
                                                &describeEnum<E>};
};

// ---- containers: the work is done in the source, templates only reach the items ----

class ListType : public ValueType {
public:
    // The items lie in one block, item i at `first` plus i * itemSize bytes: with an itemSize of
    // 12 the third one starts at byte 24. `first` may be null when `count` is 0. Any append or
    // clear can make this view stale, so ask for it again afterwards.
    struct Items {
        const void* first;
        std::size_t count;
    };
    void read(void* list, JsonReader& in) const final;
    void write(const void* list, JsonWriter& out) const final;
    void copy(void* to, const void* from, const Copier& copier) const final;
    bool same(const void* a, const void* b) const final;
    std::string title() const final { return "a list"; }

    virtual Items items(const void* list) const = 0;
    // Fill the new item before asking for the next one. A growing vector moves its items, and a
    // pointer from an earlier call is then dangling.
    virtual void* append(void* list) const = 0;  // null: the list is full
    virtual void clear(void* list) const = 0;
    const ValueType& item;
    const std::size_t itemSize;

protected:
    constexpr ListType(const ValueType& item, std::size_t itemSize)
        : ValueType(ValueKind::list), item(item), itemSize(itemSize) {}
};

template<class T>
class VectorType final : public ListType {
public:
    using List = std::vector<T>;
    constexpr explicit VectorType(const ValueType& item = valueType<T>()) : ListType(item, sizeof(T)) {}
    Items items(const void* list) const override {
        return {static_cast<const List*>(list)->data(), static_cast<const List*>(list)->size()};
    }
    // The item is default-made in place, so T needs a default constructor. This one never gives
    // null: a vector that can't grow throws instead.
    void* append(void* list) const override { return &static_cast<List*>(list)->emplace_back(); }
    void clear(void* list) const override { static_cast<List*>(list)->clear(); }
};
template<class T>
struct ValueTypeOf<std::vector<T>> {
    static constexpr VectorType<T> type{};
};

// A list of fixed length. What the text leaves out keeps its value; more items than there is room for fail.
class ArrayType final : public ValueType {
public:
    // The kind is list, as it also is for tuples and sets, but this class doesn't derive from
    // ListType. A kind of list alone is therefore no reason to cast a ValueType to ListType.
    constexpr ArrayType(const ValueType& item, std::size_t itemSize, std::size_t count)
        : ValueType(ValueKind::list), item(item), itemSize(itemSize), count(count) {}
    void read(void* list, JsonReader& in) const override;
    void write(const void* list, JsonWriter& out) const override;
    void copy(void* to, const void* from, const Copier& copier) const override;
    bool same(const void* a, const void* b) const override;
    std::string title() const override { return "a list of " + std::to_string(count); }

private:
    const ValueType& item;
    std::size_t itemSize, count;
};
template<class T, std::size_t n>
struct ValueTypeOf<std::array<T, n>> {
    // No template class is needed as for vectors: a std::array keeps its items in a row inside
    // itself, so their type, size and number are enough to reach each of them.
    static constexpr ArrayType type{valueType<T>(), sizeof(T), n};
};

// Pairs and tuples: lists of fixed length with a type for each place.
class TupleType : public ValueType {
public:
    void read(void* tuple, JsonReader& in) const final;
    void write(const void* tuple, JsonWriter& out) const final;
    void copy(void* to, const void* from, const Copier& copier) const final;
    bool same(const void* a, const void* b) const final;
    std::string title() const final { return "a list of " + std::to_string(types.size()); }

protected:
    // Only the span is kept, not the types themselves, so the array behind it has to last as long
    // as this object. TupleTypeOf passes a static one.
    constexpr explicit TupleType(std::span<const ValueType* const> types) : ValueType(ValueKind::list), types(types) {}
    virtual void* place(void* tuple, std::size_t index) const = 0;
    // Casts const away only to share the one virtual function. The result is const again, so
    // nothing may be written through it.
    const void* place(const void* tuple, std::size_t index) const { return place(const_cast<void*>(tuple), index); }
    std::span<const ValueType* const> types;
};
template<class Tuple, class... T>
class TupleTypeOf final : public TupleType {
public:
    constexpr TupleTypeOf() : TupleType(all) {}

private:
    static constexpr const ValueType* all[] = {&valueType<T>()...};
    void* place(void* tuple, std::size_t index) const override {
        return std::apply(
            [&](auto&... items) {
                // std::get needs an index known at compile time, so the addresses of all members
                // are laid out in an array and the index picks one at run time. For a
                // std::pair<int, std::string>, index 1 gives the address of `second`. There is no
                // range check: the index must be below types.size().
                void* const places[] = {&items...};
                return places[index];
            },
            *static_cast<Tuple*>(tuple));
    }
};
template<class A, class B>
struct ValueTypeOf<std::pair<A, B>> {
    static constexpr TupleTypeOf<std::pair<A, B>, A, B> type{};
};
// An empty tuple would need an array `all` without elements, which C++ doesn't allow.
template<class... T>
    requires(sizeof...(T) > 0)
struct ValueTypeOf<std::tuple<T...>> {
    static constexpr TupleTypeOf<std::tuple<T...>, T...> type{};
};

// Maps are objects, sets (no `item`) are lists. Works for every container with the interface of the standard ones.
class KeyedType : public ValueType {
public:
    void read(void* map, JsonReader& in) const final;
    void write(const void* map, JsonWriter& out) const final;
    void copy(void* to, const void* from, const Copier& copier) const final;
    bool same(const void* a, const void* b) const final;
    std::string title() const final { return item ? "an object" : "a list"; }

    // Adds the key that `fill` makes, or finds it; gives its value, null for a set.
    virtual void* insert(void* map, CallOnce<void*> fill) const = 0;
    // For a set the second pointer is null. The order is that of the container, so for an
    // unordered one it may differ between two equal maps. The container must not be changed from
    // within `use`.
    virtual void each(const void* map, CallOnce<const void*, const void*> use) const = 0;
    // The flag is needed beside the pointer because a set has no values: a key found there gives
    // true with null, the same null as for a missing key. `key` must point to a value of exactly
    // the key type.
    virtual std::pair<bool, const void*> find(const void* map, const void* key) const = 0;
    virtual std::size_t count(const void* map) const = 0;
    virtual void clear(void* map) const = 0;
    const ValueType& key;
    const ValueType* const item;

protected:
    // A missing item type is what makes a set, and it also decides the kind. The item is a pointer
    // and not a reference like the key for just this reason.
    constexpr KeyedType(const ValueType& key, const ValueType* item)
        : ValueType(item ? ValueKind::map : ValueKind::list), key(key), item(item) {}
};
// A record has no member of this name, so asking is safe even while it is incomplete.
template<class T>
concept MapLike = requires {
    typename T::key_type;
    typename T::mapped_type;
};
// Maps have a key_type as well, so they are excluded here. Without that both specialisations would
// fit a std::map and the compiler couldn't choose.
template<class T>
concept SetLike = requires { typename T::key_type; } && !MapLike<T>;

template<class M, class K, class V>
class MapTypeOf final : public KeyedType {
public:
    constexpr MapTypeOf() : KeyedType(valueType<K>(), &valueType<V>()) {}
    // The key is made and filled outside the map, so if `fill` throws, the map is unchanged. A new
    // key gets a default-made value; a key that is already there gives the address of its present
    // value, so writing to it replaces the earlier one. Use the pointer before the next insert,
    // since some containers move their values when they grow.
    void* insert(void* map, CallOnce<void*> fill) const override {
        K key{};
        fill(&key);
        return &(*static_cast<M*>(map))[std::move(key)];
    }
    void each(const void* map, CallOnce<const void*, const void*> use) const override {
        for (const auto& [key, value] : *static_cast<const M*>(map)) use(&key, &value);
    }
    std::pair<bool, const void*> find(const void* map, const void* key) const override {
        const M& all = *static_cast<const M*>(map);
        const auto found = all.find(*static_cast<const K*>(key));
        // Two styles of find are served. Where it returns a pointer to the value, null means not
        // found, and the pointer itself turns into the flag. Otherwise it is an iterator to
        // compare with end(). A container whose iterators are plain pointers would take the first
        // way, where its end would count as found, so it needs a type of its own.
        if constexpr (std::is_pointer_v<decltype(found)>) {
            return {found, found};
        } else {
            if (found == all.end()) return {false, nullptr};
            return {true, &found->second};
        }
    }
    std::size_t count(const void* map) const override { return static_cast<const M*>(map)->size(); }
    void clear(void* map) const override { static_cast<M*>(map)->clear(); }
};
template<MapLike T>
struct ValueTypeOf<T> {
    static constexpr MapTypeOf<T, typename T::key_type, typename T::mapped_type> type{};
};
// Takes key and value from the template arguments, so it works where OrderedMap is only declared
// and MapLike can't look inside. Where both fit, this one is chosen as the more specialised.
template<class K, class V, class Hash>
struct ValueTypeOf<OrderedMap<K, V, Hash>> {
    static constexpr MapTypeOf<OrderedMap<K, V, Hash>, K, V> type{};
};

template<class S, class K>
class SetTypeOf final : public KeyedType {
public:
    constexpr SetTypeOf() : KeyedType(valueType<K>(), nullptr) {}
    void* insert(void* set, CallOnce<void*> fill) const override {
        K key{};
        fill(&key);
        // A key that is already there changes nothing, so a list with doubles gives a set with
        // each key once. The null returned is no failure: a set has no value to hand out.
        static_cast<S*>(set)->insert(std::move(key));
        return nullptr;
    }
    void each(const void* set, CallOnce<const void*, const void*> use) const override {
        for (const auto& key : *static_cast<const S*>(set)) use(&key, nullptr);
    }
    std::pair<bool, const void*> find(const void* set, const void* key) const override {
        return {static_cast<const S*>(set)->contains(*static_cast<const K*>(key)), nullptr};
    }
    std::size_t count(const void* set) const override { return static_cast<const S*>(set)->size(); }
    void clear(void* set) const override { static_cast<S*>(set)->clear(); }
};
template<SetLike T>
struct ValueTypeOf<T> {
    static constexpr SetTypeOf<T, typename T::key_type> type{};
};
template<class K, class Hash>
struct ValueTypeOf<OrderedSet<K, Hash>> {
    static constexpr SetTypeOf<OrderedSet<K, Hash>, K> type{};
};

// ---- what may be absent ----

class OptionalType : public ValueType {
public:
    void read(void* value, JsonReader& in) const final;
    void write(const void* value, JsonWriter& out) const final;
    void copy(void* to, const void* from, const Copier& copier) const final;
    bool same(const void* a, const void* b) const final;
    bool isEmpty(const void* value) const final { return !get(value); }
    std::string title() const final { return item.title(); }

    virtual const void* get(const void* value) const = 0;  // null: nothing there
    // Gives the address of a fresh value to fill. Whatever was there before is replaced, so fields
    // that the caller doesn't set have their defaults and not their old values.
    virtual void* make(void* value) const = 0;
    virtual void reset(void* value) const = 0;
    const ValueType& item;

protected:
    constexpr explicit OptionalType(const ValueType& item) : ValueType(ValueKind::optional), item(item) {}
};
template<class T>
class OptionalTypeOf final : public OptionalType {
public:
    using Value = std::optional<T>;
    constexpr OptionalTypeOf() : OptionalType(valueType<T>()) {}
    const void* get(const void* value) const override {
        const Value& given = *static_cast<const Value*>(value);
        // The pointer leads into the optional itself, so it is good only until the next make or
        // reset.
        return given ? &*given : nullptr;
    }
    // Not `emplace()`: Clang refuses it for a nested record that is optional in its own enclosing class.
    void* make(void* value) const override { return &static_cast<Value*>(value)->emplace(T()); }
    void reset(void* value) const override { static_cast<Value*>(value)->reset(); }
};
template<class T>
struct ValueTypeOf<std::optional<T>> {
    static constexpr OptionalTypeOf<T> type{};
};

// Like std::make_shared, which would cost each record type ten times as much compile time.
std::shared_ptr<void> shareObject(void* object, void (*destroy)(void*));

// A shared record, compared by identity; a copy shares it too. Its class may be one of a family. In templates it is an
// asset, given by its path.
class PointerType : public ValueType {
public:
    void read(void* value, JsonReader& in) const final;
    void write(const void* value, JsonWriter& out) const final;
    // Two records with equal fields at different addresses count as different, while two null
    // pointers are the same.
    bool same(const void* a, const void* b) const final { return get(a) == get(b); }
    bool isEmpty(const void* value) const final { return !get(value); }
    std::string title() const final { return item.title(); }

    virtual const void* get(const void* value) const = 0;
    // `object` has lost its class on the way, so the caller must make sure that it is one this
    // pointer can hold. Nothing checks it here. Null empties the pointer.
    virtual void set(void* value, std::shared_ptr<void> object) const = 0;
    virtual std::shared_ptr<void> make() const = 0;  // null for an abstract class
    // The description of the object's own class; only for classes.
    virtual const TypeInfo* ownType(const void* value) const = 0;
    const ValueType& item;

protected:
    constexpr explicit PointerType(const ValueType& item) : ValueType(ValueKind::pointer), item(item) {}
};
template<class T>
class PointerTypeOf final : public PointerType {
public:
    using Value = std::shared_ptr<T>;
    using Object = std::remove_const_t<T>;
    // Const is taken off the record's type, so a std::shared_ptr<const T> uses the same
    // description as one to T and can be filled while the object is new.
    constexpr PointerTypeOf() : PointerType(valueType<Object>()) {}
    void copy(void* to, const void* from, const Copier&) const override {
        *static_cast<Value*>(to) = *static_cast<const Value*>(from);
    }
    const void* get(const void* value) const override { return static_cast<const Value*>(value)->get(); }
    // The result shares ownership with `object` and only adds the type. A cast from void* moves no
    // address, so `object` must hold the address of the T itself; for a class with several bases
    // that can differ from the address of the whole object.
    void set(void* value, std::shared_ptr<void> object) const override {
        *static_cast<Value*>(value) = Value(object, static_cast<T*>(object.get()));
    }
    std::shared_ptr<void> make() const override {
        // Classes with weak_from_this need std::make_shared, which sees the class and sets up
        // their link to the owner. A shared pointer made from a void* can't do that, and
        // shared_from_this would throw later. The other classes take the cheaper way, where the
        // captureless lambda remembers which destructor to run.
        if constexpr (requires(Object& object) { object.weak_from_this(); }) {
            return std::make_shared<Object>();
        } else if constexpr (requires { new Object(); }) {  // the trait is wrong for nested records
            return shareObject(new Object(), [](void* object) { delete static_cast<Object*>(object); });
        }
        return nullptr;
    }
    // The pointer is followed without a test, so call this only when `get` isn't null. Null as the
    // result means that the class has no virtual functions, so an object can't tell its own class.
    // For the others typeToWrite can throw when the object's class isn't registered.
    const TypeInfo* ownType(const void* value) const override {
        if constexpr (std::is_polymorphic_v<Object>) return &typeToWrite(**static_cast<const Value*>(value));
        return nullptr;
    }
};
template<class T>
struct ValueTypeOf<std::shared_ptr<T>> {
    static constexpr PointerTypeOf<T> type{};
};

// ---- references and events ----

// A Ref<T>. Templates give it as a path; JSON doesn't show it.
class ReferenceType : public ValueType {
public:
    void read(void* reference, JsonReader& in) const final;
    void write(const void* reference, JsonWriter& out) const final;
    void copy(void* to, const void* from, const Copier& copier) const final;
    bool same(const void* a, const void* b) const final { return get(a) == get(b); }
    // Counts as empty even when it points to something, which keeps references out of the written
    // JSON. To learn whether there is a target, ask `get`.
    bool isEmpty(const void*) const final { return true; }
    std::string title() const final { return "a reference to " + target.title(); }

    virtual Owner* get(const void* reference) const = 0;  // null when it is dead or empty
    // False for an object of another class; then nothing changes. Null empties the reference.
    virtual bool set(void* reference, Owner* object) const = 0;
    virtual bool accepts(Owner& object) const = 0;
    const TypeInfo& target;

protected:
    constexpr explicit ReferenceType(const TypeInfo& target) : ValueType(ValueKind::reference), target(target) {}
    virtual void assign(void* to, const void* from) const = 0;
};
template<class T>
class ReferenceTypeOf final : public ReferenceType {
public:
    // Takes only the address of T's description, so two classes may refer to each other without
    // either being described first. T has to be a record type, as `target` is a TypeInfo.
    constexpr ReferenceTypeOf() : ReferenceType(typeOf<T>()) {}
    Owner* get(const void* reference) const override {
        // T may be an interface that doesn't derive from Owner. dynamic_cast then finds the Owner
        // part of the same object, for which T needs virtual functions. An empty reference gives
        // null.
        return dynamic_cast<Owner*>(static_cast<const Ref<T>*>(reference)->get());
    }
    bool set(void* reference, Owner* object) const override {
        // A null object gives null here as well, so the next line has to test `object` too: only
        // an object that was given and doesn't fit is refused. The return comes before the
        // assignment, so the old target stays.
        T* const fitting = dynamic_cast<T*>(object);
        if (object && !fitting) return false;
        *static_cast<Ref<T>*>(reference) = fitting;
        return true;
    }
    bool accepts(Owner& object) const override { return dynamic_cast<T*>(&object); }

private:
    // Needs no check of the class, unlike `set`: both sides are a Ref<T> already.
    void assign(void* to, const void* from) const override {
        *static_cast<Ref<T>*>(to) = *static_cast<const Ref<T>*>(from);
    }
};
template<class T>
struct ValueTypeOf<Ref<T>> {
    static constexpr ReferenceTypeOf<T> type{};
};

// An Event<A...>. Templates wire it to operations, and a copy takes over that wiring; JSON doesn't show it.
class EventType : public ValueType {
public:
    void read(void* event, JsonReader& in) const final;
    void write(const void* event, JsonWriter& out) const final;
    void copy(void* to, const void* from, const Copier& copier) const final;
    // Always true, so differences in wiring never make two records unequal.
    bool same(const void*, const void*) const final { return true; }
    bool isEmpty(const void*) const final { return true; }
    std::string title() const final { return "an event"; }

    virtual WiredCalls& wired(void* event) const = 0;
    // With a value of the type `argument`, or null; whatever else the event hands on is default-made.
    virtual void raise(void* event, const void* given) const = 0;
    const ValueType* const argument;  // the event's first one, or null

protected:
    constexpr explicit EventType(const ValueType* argument) : ValueType(ValueKind::event), argument(argument) {}
};
// The case of an event without arguments: null. The partial specialisation below takes over as
// soon as there is one.
template<class... A>
constexpr const ValueType* firstValueType = nullptr;
// Const and reference are stripped, so an Event<const std::string&, int> gives the type of
// std::string. The arguments after the first play no part in this.
template<class A, class... R>
constexpr const ValueType* firstValueType<A, R...> = &valueType<std::remove_cvref_t<A>>();
template<class... A>
class EventTypeOf final : public EventType {
public:
    constexpr EventTypeOf() : EventType(firstValueType<A...>) {}
    WiredCalls& wired(void* event) const override { return static_cast<Event<A...>*>(event)->wired; }
    void raise(void* event, const void* given) const override {
        // The tuple holds plain values even where the event passes references, and numbers in it
        // start at 0. So an Event<int, float> raised with a 7 hands on 7 and 0.0f, and without a
        // given value 0 and 0.0f. Each argument type needs a default constructor.
        std::tuple<std::remove_cvref_t<A>...> values;
        if constexpr (sizeof...(A) > 0) {
            using First = std::tuple_element_t<0, decltype(values)>;
            // Nothing is converted here: `given` must already point to a value of exactly the
            // event's first type.
            if (given) std::get<0>(values) = *static_cast<const First*>(given);
        }
        // The values live only until this call ends, so a listener that takes a reference must not
        // keep it.
        std::apply([&](auto&... each) { static_cast<Event<A...>*>(event)->raise(each...); }, values);
    }
};
template<class... A>
struct ValueTypeOf<Event<A...>> {
    static constexpr EventTypeOf<A...> type{};
};

// A plain pointer, as events and operations hand them on; it has no text form.
class PlainPointerType final : public ValueType {
public:
    constexpr PlainPointerType() : ValueType(ValueKind::other) {}
    void read(void* value, JsonReader& in) const override;
    void write(const void* value, JsonWriter& out) const override;
    void copy(void* to, const void* from, const Copier&) const override;
    bool same(const void* a, const void* b) const override;
    // Counts as empty whatever it points to, so a member of this kind is left out when a record is
    // written.
    bool isEmpty(const void*) const override { return true; }
    std::string title() const override { return "an object of the program"; }
};
template<class T>
struct ValueTypeOf<T*> {
    // All pointers share the class but not the object: each T has its own, so pointers to two
    // different classes can still be told apart by the address of their type.
    static constexpr PlainPointerType type{};
};
