// The describing side of type descriptions: included by the sources that define `describe`, never by headers, which
// need no more than Described.h.
//
//     void ChestView::describe(TypeDescription<ChestView>& type) {
//         type.name("ChestView").base<Component>()
//             .field("title", &ChestView::title)
//             .field("id", &ChestView::chestId, jsonName("chest_id"))
//             .property("color", &ChestView::color, &ChestView::setColor)
//             .operation("show", taking<int>(&ChestView::show));
//     }
//     void describe(EnumDescription<ChestKind>& type) { type.value("gold", ChestKind::gold); }
#pragma once
#include <bit>
#include <utility>

#include "engine/types/Described.h"
#include "engine/types/ValueTypes.h"

// ---- options of a field ----

struct JsonName {
    std::string_view name;
    void apply(Field& field) const { field.jsonKey = '"' + std::string(name) + "\":"; }
};
constexpr JsonName jsonName(std::string_view name) { return {name}; }

struct FieldUse {
    bool written, read, inTemplates;
    void apply(Field& field) const {
        field.writtenToJson &= written;
        field.readFromJson &= read;
        field.inTemplates &= inTemplates;
    }
};
constexpr FieldUse onlyWritten{true, false, true};  // JSON shows it, and it is skipped when reading
constexpr FieldUse notInJson{false, false, true};
constexpr FieldUse notInTemplates{true, true, false};

// For a reference or resource that the component can't do without: a template that leaves it out fails to load.
struct Required {
    void apply(Field& field) const { field.isRequired = true; }
};
constexpr Required required;

// Shows a value as one of another type, in JSON and templates. C has two static functions:
//     static Shown write(const Value&);   static Value read(const Shown&);   // may throw an Exception with the reason
template<class C>
struct ConvertedBy {};
template<class C>
constexpr ConvertedBy<C> convertedBy{};
// The same for each item of a vector.
template<class C>
struct ItemsConvertedBy {};
template<class C>
constexpr ItemsConvertedBy<C> itemsConvertedBy{};

class ConvertedType : public ValueType {
public:
    void copy(void* to, const void* from, const Copier& copier) const final { original.copy(to, from, copier); }
    bool same(const void* a, const void* b) const final { return original.same(a, b); }
    bool isEmpty(const void* value) const final { return original.isEmpty(value); }
    std::string title() const final { return shown.title(); }

protected:
    constexpr ConvertedType(const ValueType& original, const ValueType& shown)
        : ValueType(shown.kind), original(original), shown(shown) {}
    const ValueType& original;
    const ValueType& shown;
};
template<class V, class C>
class ConvertedTypeBy final : public ConvertedType {
    using Shown = std::remove_cvref_t<decltype(C::write(std::declval<const V&>()))>;

public:
    constexpr ConvertedTypeBy() : ConvertedType(valueType<V>(), valueType<Shown>()) {}
    void read(void* value, JsonReader& in) const override {
        Shown given{};
        shown.read(&given, in);
        *static_cast<V*>(value) = C::read(given);
    }
    void write(const void* value, JsonWriter& out) const override {
        const Shown given = C::write(*static_cast<const V*>(value));
        shown.write(&given, out);
    }
};
template<class V, class C>
struct ConvertedTypeOf {
    static constexpr ConvertedTypeBy<V, C> type{};
};
template<class V, class C>
struct ConvertedItemsOf;
template<class T, class C>
struct ConvertedItemsOf<std::vector<T>, C> {
    static constexpr VectorType<T> type{ConvertedTypeOf<T, C>::type};
};

// ---- one of several overloads ----

template<class A, class R, class C>
constexpr auto taking(R (C::*method)(A)) {
    return method;
}
template<class A, class R, class C>
constexpr auto taking(R (C::*method)(const A&)) {
    return method;
}
template<class R, class C>
constexpr auto takingNothing(R (C::*method)()) {
    return method;
}

// ---- classes and records ----

// Tasks and promises that an operation returns are let go properly: their failures are reported.
template<class Call>
void runOperation(Call&& call) {
    if constexpr (std::is_void_v<decltype(call())>) {
        call();
    } else {
        auto&& result = call();
        if constexpr (requires { result.forget(); }) {
            result.forget();
        } else if constexpr (requires { result.done(); }) {
            result.done();
        }
    }
}

template<class T, class... A>
std::shared_ptr<T> makeOwner(A&&... arguments);  // Owner.h

template<class V>
std::shared_ptr<void> makeValue() {
    return shareObject(new V(), [](void* value) { delete static_cast<V*>(value); });
}

template<class T>
std::shared_ptr<void> createDescribed() {
    if constexpr (requires { T::template create<T>(); }) {
        return T::template create<T>();
    } else if constexpr (std::is_base_of_v<Owner, T>) {
        return makeOwner<T>();
    } else {
        return std::make_shared<T>();
    }
}

template<class T>
class TypeDescription {
public:
    explicit TypeDescription(TypeMembers& members) : members(members) {}

    // For types that are found by name or created through one; plain records need none. A base class that makes its
    // subclasses in a way of its own declares `template<class T> static std::shared_ptr<T> create()`.
    TypeDescription& name(std::string_view fullName) {
        members.fullName = fullName;
        return creatable();
    }

    // Takes over the fields and operations of the base. The first base of all must be the first base in C++ too.
    template<class B>
    TypeDescription& base() {
        static_assert(std::is_base_of_v<B, T> && !std::is_same_v<B, T>);
        T* const derived = reinterpret_cast<T*>(alignof(std::max_align_t) * 64);
        members.addBase(typeOf<B>(), static_cast<void*>(static_cast<B*>(derived)) == static_cast<void*>(derived));
        return *this;
    }
    // An interface counts as a base in type tests; it needs no description.
    template<class I>
    TypeDescription& implements() {
        static_assert(std::is_base_of_v<I, T>);
        members.bases.push_back(&typeOf<I>());
        return *this;
    }
    // One of the classes that JSON tells apart by the member "type". Takes over the family's fields, unless a base was
    // named before.
    template<class Family>
    TypeDescription& variantOf(std::string_view typeText) {
        if constexpr (!std::is_same_v<Family, T>) {
            if (members.bases.empty()) base<Family>();
        }
        members.family = &typeOf<Family>();
        members.variantName = typeText;
        return creatable();
    }

    template<class V, class C, class... O>
    TypeDescription& field(std::string_view name, V C::* member, const O&... options) {
        V T::* own = member;  // a base's member: moves the offset
        Field& added = members.addField(name, std::bit_cast<std::ptrdiff_t>(own), valueType<V>());
        if constexpr (std::is_base_of_v<Owner, T> && std::is_copy_assignable_v<V> && std::is_default_constructible_v<V>)
            added.makeValue = &makeValue<V>;
        (apply<V>(added, options), ...);
        return *this;
    }

    // A value behind a getter and a setter, or a getter alone: then it is only written.
    template<class R, class C, class S, class D, class A, class... O>
    TypeDescription& property(std::string_view name, R (C::*get)() const, S (D::*set)(A), const O&... options) {
        using V = std::remove_cvref_t<R>;
        Property access;
        access.hasSetter = true;
        R (T::*getter)() const = get;
        S (T::*setter)(A) = set;
        std::memcpy(access.getter, &getter, sizeof getter);
        std::memcpy(access.setter, &setter, sizeof setter);
        access.use = [](const Property& property, void* self, Property::Use use, CallOnce<void*> with) {
            T& object = *static_cast<T*>(self);
            V value{};
            if (use != Property::Use::replace) value = (object.*method<decltype(getter)>(property.getter))();
            with(&value);
            if (use != Property::Use::look) (object.*method<decltype(setter)>(property.setter))(std::move(value));
        };
        return addProperty<V>(name, access, options...);
    }
    template<class R, class C, class... O>
    TypeDescription& property(std::string_view name, R (C::*get)() const, const O&... options) {
        using V = std::remove_cvref_t<R>;
        Property access;
        R (T::*getter)() const = get;
        std::memcpy(access.getter, &getter, sizeof getter);
        access.use = [](const Property& property, void* self, Property::Use, CallOnce<void*> with) {
            V value = (static_cast<T*>(self)->*method<decltype(getter)>(property.getter))();
            with(&value);
        };
        return addProperty<V>(name, access, options...);
    }

    // Called by name from templates, animations and buttons.
    template<class R, class C>
    TypeDescription& operation(std::string_view name, R (C::*method)()) {
        return addOperation(members.operations, name, method);
    }
    template<class R, class C>
    TypeDescription& operation(std::string_view name, R (C::*method)() const) {
        return addOperation(members.operations, name, method);
    }
    template<class R, class C, class A>
    TypeDescription& operation(std::string_view name, R (C::*method)(A)) {
        return addTaking<A, R (T::*)(A)>(name, method);
    }
    template<class R, class C, class A>
    TypeDescription& operation(std::string_view name, R (C::*method)(A) const) {
        return addTaking<A, R (T::*)(A) const>(name, method);
    }

    // Runs after the members were read from JSON; inner records come first.
    template<class R, class C>
    TypeDescription& afterRead(R (C::*method)()) {
        return addOperation(members.afterRead, {}, method);
    }

    // The whole value is shown as one of another type, as with `convertedBy`.
    template<class C>
    TypeDescription& shownBy() {
        members.jsonForm = &ConvertedTypeOf<T, C>::type;
        members.assign = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
        members.equal = [](const void* a, const void* b) {
            return *static_cast<const T*>(a) == *static_cast<const T*>(b);
        };
        return *this;
    }

private:
    template<class M>
    static M method(const std::byte* bytes) {
        M result;
        std::memcpy(&result, bytes, sizeof result);
        return result;
    }
    template<class V, class O>
    static void apply(Field& field, const O& option) {
        option.apply(field);
    }
    template<class V, class C>
    static void apply(Field& field, const ConvertedBy<C>&) {
        field.jsonType = &ConvertedTypeOf<V, C>::type;
    }
    template<class V, class C>
    static void apply(Field& field, const ItemsConvertedBy<C>&) {
        field.jsonType = &ConvertedItemsOf<V, C>::type;
    }
    template<class V, class... O>
    TypeDescription& addProperty(std::string_view name, const Property& access, const O&... options) {
        Field& added = members.addProperty(name, access, valueType<V>());
        if constexpr (std::is_base_of_v<Owner, T>) added.makeValue = &makeValue<V>;
        (apply<V>(added, options), ...);
        return *this;
    }
    template<class M>
    TypeDescription& addOperation(std::vector<Operation>& to, std::string_view name, M method) {
        Operation& added = TypeMembers::addOperation(to, name);
        static_assert(sizeof method <= sizeof added.method);
        std::memcpy(added.method, &method, sizeof method);
        added.run = [](const Operation& operation, void* self, const Argument&) {
            const auto call = TypeDescription::method<M>(operation.method);
            runOperation([&]() -> decltype(auto) { return (static_cast<T*>(self)->*call)(); });
        };
        return *this;
    }
    template<class A, class M>
    TypeDescription& addTaking(std::string_view name, M method) {
        using V = std::remove_cvref_t<A>;
        Operation& added = TypeMembers::addOperation(members.operations, name);
        added.argument = &valueType<V>();
        added.makeArgument = &makeValue<V>;
        std::memcpy(added.method, &method, sizeof method);
        added.run = [](const Operation& operation, void* self, const Argument& given) {
            const auto call = TypeDescription::method<M>(operation.method);
            V value{};
            if (given.type == &valueType<V>()) {
                value = *static_cast<const V*>(given.value);
            } else {
                convertArgument(operation, given, valueType<V>(), &value);
            }
            runOperation([&]() -> decltype(auto) { return (static_cast<T*>(self)->*call)(std::forward<A>(value)); });
        };
        return *this;
    }
    TypeDescription& creatable() {
        if constexpr (std::is_polymorphic_v<T>) members.cppType = &typeid(T);
        if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>) {
            members.create = &createDescribed<T>;
        }
        return *this;
    }

    TypeMembers& members;
};

template<>
inline void describeMembers<Owner>(TypeMembers&) {}

template<class T>
void describeMembers(TypeMembers& members) {
    TypeDescription<T> type(members);
    if constexpr (!std::is_abstract_v<T> || requires { T::describe(type); }) T::describe(type);  // interfaces needn't
}

// ---- enums ----

template<class E>
class EnumDescription {
public:
    explicit EnumDescription(EnumNames& names) : names(names) {}
    // Any text may be a name. Of several names for one value the first is written, all are read.
    EnumDescription& value(std::string_view name, E value) {
        names.add(name, static_cast<std::int64_t>(value));
        return *this;
    }
    // Values can be combined: "Left, Top".
    EnumDescription& flags() {
        names.areFlags = true;
        return *this;
    }

private:
    EnumNames& names;
};

template<class E>
void describeEnum(EnumNames& names) {
    EnumDescription<E> type(names);
    describe(type);
}
