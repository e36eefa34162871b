// What is known of a described class or record: its names, bases, fields and operations. The describing side is
// TypeDescription.h.
#pragma once
#include <atomic>
#include <cstddef>
#include <cstring>
#include <span>
#include <typeinfo>
#include <vector>

#include "engine/types/ValueType.h"

class TypeInfo;
struct TypeFamily;
template<class T>
struct ValueTypeOf;

// A value that is handed to an operation, or nothing.
struct Argument {
    const ValueType* type = nullptr;
    const void* value = nullptr;
};

// Reaches a field that is read and written through functions of the class.
struct Property {
    enum class Use { look, change, replace };
    void (*use)(const Property&, void* self, Use, CallOnce<void*>) = nullptr;
    std::byte getter[2 * sizeof(void*)] = {}, setter[2 * sizeof(void*)] = {};
    bool hasSetter = false;
};

struct Field {
    std::string_view name;
    const ValueType* type;
    std::ptrdiff_t offset = 0;  // of a plain member
    std::shared_ptr<const Property> property;
    const ValueType* jsonType = nullptr;  // what JSON shows instead, with a converter
    std::string jsonKey;                  // as it is written: "name":
    bool writtenToJson = true, readFromJson = true, inTemplates = true;
    std::shared_ptr<void> (*makeValue)() = nullptr;  // for the constants of wires; not for events
    bool isRequired = false;                         // a template must give it

    std::string_view jsonName() const { return std::string_view(jsonKey).substr(1, jsonKey.size() - 3); }
    bool canBeSet() const { return !property || property->hasSetter; }

    // Calls `use` with a pointer to the value. `change` hands the changed value to the setter, where there is one.
    void look(const void* self, CallOnce<const void*> use) const;
    void change(void* self, CallOnce<void*> use) const;

    // The quick way for those who write one field again and again. V is exactly the field's type: compare `type` with
    // `valueType<V>()` once, when the field is looked up.
    template<class V>
    V get(const void* self) const {
        if (!property) return *static_cast<const V*>(at(self));
        V result{};
        look(self, [&](const void* value) { result = *static_cast<const V*>(value); });
        return result;
    }
    template<class V>
    void set(void* self, const V& value) const {
        if (!property) {
            *static_cast<V*>(at(self)) = value;
        } else {
            property->use(*property, self, Property::Use::replace, [&](void* to) { *static_cast<V*>(to) = value; });
        }
    }

    void* at(void* self) const { return static_cast<std::byte*>(self) + offset; }
    const void* at(const void* self) const { return static_cast<const std::byte*>(self) + offset; }
};

struct Operation {
    std::string_view name;
    const ValueType* argument = nullptr;  // none for an operation without arguments
    void (*run)(const Operation&, void* self, const Argument&) = nullptr;
    std::shared_ptr<void> (*makeArgument)() = nullptr;  // for constants
    std::byte method[2 * sizeof(void*)] = {};

    // `self` is an object of the described class. An argument that the operation doesn't take is dropped, one of
    // another type is converted; where that can't be done, or none is given, the call throws.
    void call(void* self, const Argument& given = {}) const { run(*this, self, given); }
};

// Whether `from` can be handed to an operation that takes `to`.
bool isConvertible(const ValueType& from, const ValueType& to);
void convertArgument(const Operation& operation, const Argument& from, const ValueType& to, void* value);

// The table that a description fills.
struct TypeMembers {
    std::string_view fullName;
    std::vector<const TypeInfo*> bases;  // classes and interfaces, the direct ones
    std::vector<Field> fields;           // those of described bases included
    std::vector<Operation> operations;
    std::vector<Operation> afterRead;
    const ValueType* jsonForm = nullptr;  // the whole value is shown as another one
    void (*assign)(void* to, const void* from) = nullptr;
    bool (*equal)(const void* a, const void* b) = nullptr;
    std::shared_ptr<void> (*create)() = nullptr;
    const std::type_info* cppType = nullptr;
    const TypeInfo* family = nullptr;
    std::string_view variantName;

    Field& addField(std::string_view name, std::ptrdiff_t offset, const ValueType& type);
    Field& addProperty(std::string_view name, const Property& access, const ValueType& type);
    static Operation& addOperation(std::vector<Operation>& to, std::string_view name);
    void addBase(const TypeInfo& base, bool first);
    const Field* findJson(std::string_view name, std::size_t& next) const;
};

// A described class or record; its address is its identity.
class TypeInfo final : public ValueType {
public:
    constexpr explicit TypeInfo(void (*describe)(TypeMembers&)) : ValueType(ValueKind::record), describe(describe) {}

    std::string_view fullName() const { return members().fullName; }
    std::string_view shortName() const;  // without what stands before the last dot
    // The same class or one below it; interfaces count.
    bool isA(const TypeInfo& base) const;
    const std::vector<Field>& fields() const { return members().fields; }
    const std::vector<Operation>& operations() const { return members().operations; }
    const Field* findField(std::string_view name) const;
    // Where a template gives `text=@key`, a field `textKey` takes the key in place of the words. Null without one.
    const Field* keyFieldFor(const Field& field, std::string_view value) const;
    // The operation of that name which fits best: among overloads, the one that takes just this type, then one that
    // it converts to, then one without argument. No type: the one without argument comes first.
    const Operation* findOperation(std::string_view name, const ValueType* argument = nullptr) const;
    // None where the class is abstract, has no name or can't be made without arguments.
    std::shared_ptr<void> create() const;

    void read(void* value, JsonReader& in) const override;
    void write(const void* value, JsonWriter& out) const override;
    void copy(void* to, const void* from, const Copier& copier) const override;
    bool same(const void* a, const void* b) const override;
    std::string title() const override;

    const TypeMembers& members() const {
        const TypeMembers* known = described.load(std::memory_order_acquire);
        return known ? *known : describeNow();
    }
    // The classes that JSON may name where this one is expected; none for most classes.
    const TypeFamily* variants() const;
    // The class that the next object in the text says it is; this one where it names none that is known.
    const TypeInfo* typeToRead(JsonReader& in) const;
    [[noreturn]] void failWithoutVariant(JsonReader& in) const;
    void writeMembers(const void* value, JsonWriter& out, bool withTypeName) const;

private:
    friend void registerType(const TypeInfo& type);
    const TypeMembers& describeNow() const;

    void (*describe)(TypeMembers&);
    mutable std::atomic<const TypeMembers*> described = nullptr;
    mutable TypeFamily* family = nullptr;  // changed by registration only
};

struct TypeFamily {
    std::vector<std::pair<std::string_view, const TypeInfo*>> variants;  // in order of registration
    const TypeInfo* find(std::string_view name) const;
};

// Makes a type known by name: components, variants of a family, messages. Each `<X>Types.cpp` registers
// the types of its folder, once before the first application. A second time does nothing; a name that another type has
// throws.
void registerType(const TypeInfo& type);
template<class T>
void registerType() {
    registerType(ValueTypeOf<T>::type);
}
template<class... T>
void registerTypes() {
    (registerType<T>(), ...);
}

// By full or short name, among registered types. None if there is no such type, or several of that short name.
const TypeInfo* findType(std::string_view name);
std::span<const TypeInfo* const> registeredTypes();

// The registered description of an object's own class, else that of its static type.
const TypeInfo& typeOfClass(const std::type_info& type, const TypeInfo& otherwise);
// The same for writing. Throws for a class below the declared one that nobody registered: its fields would be lost.
const TypeInfo& typeToWrite(const std::type_info& own, const std::type_info& declared, const TypeInfo& ofDeclared);

template<class T>
constexpr const TypeInfo& typeOf() {
    return ValueTypeOf<std::remove_cv_t<T>>::type;
}
template<class T>
const TypeInfo& typeOf(const T& object) {
    if constexpr (std::is_polymorphic_v<T>) return typeOfClass(typeid(object), typeOf<T>());
    return typeOf<T>();
}
template<class T>
const TypeInfo& typeToWrite(const T& object) {
    return typeToWrite(typeid(object), typeid(T), typeOf<T>());
}

bool sameFields(const TypeInfo& type, const void* a, const void* b, std::span<const std::string_view> except);
// Whether all described fields of two records are equal, leaving out some by name.
template<class T, class... N>
bool sameFields(const T& a, const T& b, const N&... except) {
    const std::string_view names[] = {"", except...};
    return sameFields(typeOf<T>(), &a, &b, names);
}
