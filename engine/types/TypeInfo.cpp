/*
 * Keeps the tables that describe types and uses them to read, write, copy, compare and create
 * values known only by a void pointer. A table is filled once, under one recursive lock, and then
 * published through an atomic pointer. registerType enters a described type in a process-wide
 * registry and in its family; lookups there take no lock, so registration must be over before
 * other threads search. typeToRead chooses a variant, read matches JSON members against the table,
 * and writing, copying and comparing walk the table itself. findOperation picks an overload, and
 * convertArgument adapts an argument by way of JSON text.
 */
#include "engine/types/TypeInfo.h"

#include <algorithm>
#include <cmath>
#include <cxxabi.h>
#include <mutex>
#include <set>
#include <typeindex>
#include <unordered_map>

#include "engine/base/Log.h"
#include "engine/data/Utf.h"
#include "engine/types/Json.h"
#include "engine/types/JsonReader.h"
#include "engine/types/JsonWriter.h"
#include "engine/types/TypeDescription.h"

namespace {

// Recursive: describing a type may need its bases.
std::recursive_mutex& describing() {
    // Never destroyed, so a type can still be described while other static objects are being torn
    // down.
    static std::recursive_mutex& mutex = *new std::recursive_mutex;
    return mutex;
}

// Changed by registration only, before the first application; later anyone reads it.
struct Registry {
    std::vector<const TypeInfo*> types;
    // The keys are views: the characters of a registered name must live as long as the registry.
    std::unordered_map<std::string_view, const TypeInfo*> byFullName;
    std::unordered_map<std::string_view, const TypeInfo*> byShortName;  // null: several have it
    std::unordered_map<std::type_index, const TypeInfo*> byClass;
};
Registry& registry() {
    static Registry& all = *new Registry;
    return all;
}

std::string readableName(const std::type_info& type) {
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                           std::free);
    // __cxa_demangle allocates with malloc, hence std::free; it gives null on failure, and then
    // the mangled name has to do.
    return name ? name.get() : type.name();
}

// Once a name. The names come from outside, so only so many are remembered.
void noteUnknownVariant(std::string_view name) {
    constexpr std::size_t mostNames = 100, longestName = 80;
    static std::mutex guard;
    static std::set<std::string> noted;
    // Names that differ only after the first 80 bytes count as one.
    const std::string shown(name.substr(0, longestName));
    {
        const std::lock_guard lock(guard);
        // Once 100 names are noted, nothing more is logged, not even a new name. The lock ends
        // before logging, so other threads don't wait for the log.
        if (noted.size() >= mostNames || !noted.insert(shown).second) return;
    }
    logInfo("JSON: the \"type\" \"" + shown + "\" is not known");
}

}  // namespace

// ---- fields ----

void Field::look(const void* self, CallOnce<const void*> use) const {
    // A plain field is handed over in place. A property hands over a local copy of what the getter
    // returned, so `use` must not keep the pointer.
    if (!property) return use(at(self));
    // Looking calls the getter only, which is a const function.
    property->use(*property, const_cast<void*>(self), Property::Use::look, [&](void* value) { use(value); });
}

// For a property, `use` works on a copy of the current value, and the setter is called with it
// afterwards. Writing through the pointer alone does not touch the object.
void Field::change(void* self, CallOnce<void*> use) const {
    if (!property) return use(at(self));
    property->use(*property, self, Property::Use::change, use);
}

// ---- the table ----

Field& TypeMembers::addProperty(std::string_view name, const Property& access, const ValueType& type) {
    // The offset 0 is only a filler: look and change test `property` first and then never use it.
    Field& added = addField(name, 0, type);
    added.property = std::make_shared<Property>(access);
    return added;
}

// The result points into the vector, so it has to be filled in before the next operation is added.
Operation& TypeMembers::addOperation(std::vector<Operation>& to, std::string_view name) {
    Operation& added = to.emplace_back();
    added.name = name;
    return added;
}

Field& TypeMembers::addField(std::string_view name, std::ptrdiff_t offset, const ValueType& type) {
    // A class may describe a field of its base anew.
    std::erase_if(fields, [&](const Field& known) { return known.name == name; });
    // A field described anew moves to the end and so is written after the fields that stayed. The
    // reference holds only until the next field is added.
    Field& added = fields.emplace_back();
    added.name = name;
    added.type = added.jsonType = &type;
    added.offset = offset;
    // Two quotes and a colon make three characters more than the name: id becomes "id": with 5.
    // findJson counts on this form.
    added.jsonKey.reserve(name.size() + 3);
    ((added.jsonKey = '"') += name) += "\":";
    return added;
}

// Inherited offsets and accessors are applied to a pointer to the derived object without any
// adjustment. That works only if the base lies at the same address, which `first` tells.
void TypeMembers::addBase(const TypeInfo& base, bool first) {
    const TypeMembers& inherited = base.members();
    if (!first) {
        throw Exception("the described base " + std::string(inherited.fullName) +
                        " must be the first base of its class; name an interface with `implements`");
    }
    bases.push_back(&base);
    // The entries are copied in at this point. A class therefore names its base before its own
    // members: addField can then replace an inherited field, and findOperation prefers the
    // operation that comes later.
    fields.insert(fields.end(), inherited.fields.begin(), inherited.fields.end());
    operations.insert(operations.end(), inherited.operations.begin(), inherited.operations.end());
    afterRead.insert(afterRead.end(), inherited.afterRead.begin(), inherited.afterRead.end());
}

// Finds the field for a key that was read, starting at `next`, the place after the last match, and
// then wrapping round to the beginning. With fields a, b, c and next = 1, the key c is found at
// index 2 and next becomes 3; a following a is found by the second loop and sets next to 1.
const Field* TypeMembers::findJson(std::string_view name, std::size_t& next) const {
    const auto matches = [&](const Field& field) {
        return field.jsonKey.size() == name.size() + 3 &&
               !std::memcmp(field.jsonKey.data() + 1, name.data(), name.size());
    };
    // Most texts have the order of the description.
    for (std::size_t i = next; i < fields.size(); ++i) {
        if (matches(fields[i])) return &fields[(next = i + 1) - 1];
    }
    for (std::size_t i = 0; i < next; ++i) {
        if (matches(fields[i])) return &fields[(next = i + 1) - 1];
    }
    // Last resort: ignoring case, so an exact match anywhere wins over this one. `next` stays
    // where it was.
    for (const Field& field : fields) {
        if (equalWithoutCase(field.jsonName(), name)) return &field;
    }
    return nullptr;
}

// Another thread may have finished the table while this one waited, so it is looked up again under
// the lock. The pointer is stored only after describe has returned: nobody sees a half-filled
// table, and if describe throws, the next call starts afresh. The table is then kept for good, so
// references to it stay valid.
const TypeMembers& TypeInfo::describeNow() const {
    const std::lock_guard lock(describing());
    if (const TypeMembers* known = described.load(std::memory_order_acquire)) return *known;
    auto members = std::make_unique<TypeMembers>();
    describe(*members);
    described.store(members.get(), std::memory_order_release);
    return *members.release();
}

// Works as TypeInfo::describeNow does, under the same lock.
const EnumNames& EnumType::describeNow() const {
    const std::lock_guard lock(describing());
    if (const EnumNames* known = described.load(std::memory_order_acquire)) return *known;
    auto names = std::make_unique<EnumNames>();
    describe(*names);
    described.store(names.get(), std::memory_order_release);
    return *names.release();
}

// ---- names and relations ----

std::string_view TypeInfo::shortName() const {
    const std::string_view name = fullName();
    // Without a dot rfind gives npos, and npos + 1 is 0, so the whole name remains; "game.Chest"
    // gives "Chest".
    return name.substr(name.rfind('.') + 1);
}

std::string TypeInfo::title() const { return fullName().empty() ? "an object" : std::string(fullName()); }

// Follows all described bases, interfaces included, at any depth.
bool TypeInfo::isA(const TypeInfo& base) const {
    if (this == &base) return true;
    for (const TypeInfo* own : members().bases) {
        if (own->isA(base)) return true;
    }
    return false;
}

const Field* TypeInfo::findField(std::string_view name) const {
    for (const Field& field : fields()) {
        if (field.name == name) return &field;
    }
    return nullptr;
}

// A value such as "@shop.title" for the field `title` leads to the field `titleKey`; null if the
// type has none or the value doesn't begin with @.
const Field* TypeInfo::keyFieldFor(const Field& field, std::string_view value) const {
    return value.starts_with('@') ? findField(std::string(field.name) + "Key") : nullptr;
}

// Rates each operation of that name and takes the best: 3 for an exact match, 2 for a convertible
// argument, 1 if the given argument would be dropped, 0 if the call can't work. With show() and
// show(int), an int rates them 1 and 3, no argument 3 and 0. A rating of 0 is still returned, so
// null means that the name is unknown; the call itself then fails with a reason.
const Operation* TypeInfo::findOperation(std::string_view name, const ValueType* argument) const {
    const Operation* best = nullptr;
    int bestFit = -1;
    for (const Operation& operation : operations()) {
        if (operation.name != name) continue;
        int fit = 0;
        if (!operation.argument) {
            fit = argument ? 1 : 3;
        } else if (argument) {
            fit = operation.argument == argument ? 3 : isConvertible(*argument, *operation.argument) ? 2 : 0;
        }
        if (fit >= bestFit) {  // a class hides its base's operation of the same kind
            best = &operation;
            bestFit = fit;
        }
    }
    return best;
}

// Null for a type without a maker, such as an abstract class.
std::shared_ptr<void> TypeInfo::create() const { return members().create ? members().create() : nullptr; }

void registerType(const TypeInfo& type) {
    const std::lock_guard lock(describing());
    Registry& all = registry();
    // Registering the same type again does nothing.
    if (std::find(all.types.begin(), all.types.end(), &type) != all.types.end()) return;
    const TypeMembers& members = type.members();
    if (members.fullName.empty() && !members.family) throw Exception("a type without a name can't be registered");
    if (!members.fullName.empty()) {
        if (!all.byFullName.emplace(members.fullName, &type).second) {
            throw Exception("two types are called " + std::string(members.fullName));
        }
        const auto [place, isNew] = all.byShortName.emplace(type.shortName(), &type);
        // The entry stays as null instead of being erased, so a third type with this short name
        // can't claim it either. findType then finds these types by full name only.
        if (!isNew) place->second = nullptr;
    }
    if (members.family) {
        TypeFamily*& family = members.family->family;
        // The family's list comes into being with its first registered variant; until then
        // variants() finds none.
        if (!family) family = new TypeFamily;
        if (family->find(members.variantName)) {
            throw Exception("two variants of " + members.family->title() + " are called " +
                            std::string(members.variantName));
        }
        family->variants.emplace_back(members.variantName, &type);
    }
    if (members.cppType) all.byClass.emplace(*members.cppType, &type);
    all.types.push_back(&type);
}

// A full name wins over an equal short name. Null means unknown or, for a short name, ambiguous.
const TypeInfo* findType(std::string_view name) {
    const Registry& all = registry();
    if (const auto found = all.byFullName.find(name); found != all.byFullName.end()) return found->second;
    const auto found = all.byShortName.find(name);
    return found == all.byShortName.end() ? nullptr : found->second;
}

// The span holds only until the next registration, which may move the vector.
std::span<const TypeInfo* const> registeredTypes() { return registry().types; }

const TypeInfo& typeOfClass(const std::type_info& type, const TypeInfo& otherwise) {
    // Usually the object is of the expected class, which saves the search in the registry.
    const std::type_info* const likely = otherwise.members().cppType;
    if (likely && *likely == type) return otherwise;
    const Registry& all = registry();
    const auto found = all.byClass.find(type);
    return found == all.byClass.end() ? otherwise : *found->second;
}

// An object of an unregistered subclass is refused: written as its declared type, it would
// silently lose the members of its own class.
const TypeInfo& typeToWrite(const std::type_info& own, const std::type_info& declared, const TypeInfo& ofDeclared) {
    if (own == declared) return ofDeclared;
    const TypeInfo& registered = typeOfClass(own, ofDeclared);
    // typeOfClass gives back its second argument when it finds nothing.
    if (&registered == &ofDeclared) throw Exception(readableName(own) + " is not registered");
    return registered;
}

const TypeInfo* TypeFamily::find(std::string_view name) const {
    for (const auto& [known, type] : variants) {
        if (known == name) return type;
    }
    return nullptr;
}

const TypeFamily* TypeInfo::variants() const {
    if (family) return family;
    const TypeMembers& own = members();
    // A variant uses the list of its family. The second test stops endless recursion for a family
    // that is also a variant of itself and has no list yet.
    if (own.family && own.family != this) return own.family->variants();
    for (const TypeInfo* base : own.bases) {
        if (const TypeFamily* found = base->variants()) return found;
    }
    return nullptr;
}

// ---- JSON ----

const TypeInfo* TypeInfo::typeToRead(JsonReader& in) const {
    // "$type" goes before "type", and either may only lead to this type or one derived from it. A
    // wrong "$type" is an error, whereas an unknown "type" is logged and this type is kept.
    const TypeFamily* const known = variants();
    if (!known) return this;
    if (in.settings().typeNames != TypeNames::never) {
        const std::string_view name = in.lookAhead("$type");
        for (const auto& [text, type] : known->variants) {
            if (!name.empty() && type->fullName() == name && type->isA(*this)) return type;
        }
        // This type's own name is fine even if it isn't among the variants.
        if (!name.empty() && name != fullName()) {
            in.fail("\"$type\" names " + std::string(name) + ", which is no registered " + title());
        }
    }
    if (!in.settings().families) return this;
    const std::string_view name = in.lookAhead("type");
    const TypeInfo* const found = known->find(name);
    if (!found && !name.empty()) noteUnknownVariant(name);
    return found && found->isA(*this) ? found : this;
}

void TypeInfo::failWithoutVariant(JsonReader& in) const {
    const TypeFamily* const known = variants();
    // fail has to throw here, as `known` is null and is used below.
    if (!known) in.fail(title() + " can't be created");
    const std::string name(in.lookAhead("type"));
    std::string problem = name.empty() ? "\"type\" is missing" : "there is no \"type\" \"" + name + '"';
    problem += "; there are:";
    for (const auto& [text, type] : known->variants) {
        // Lists only the variants that would be accepted in this place, not the whole family.
        if (type->isA(*this)) (problem += ' ') += text;
    }
    in.fail(problem);
}

void TypeInfo::read(void* value, JsonReader& in) const {
    const TypeMembers& own = members();
    if (own.jsonForm) return own.jsonForm->read(value, in);
    std::size_t next = 0;
    for (bool more = in.open('{'); more; more = in.another('}')) {
        const Field* field = nullptr;
        std::string_view key;
        // Compares the text with the prepared key, quotes and colon included, which spares parsing
        // and searching for it. `key` stays empty then, but it is needed only when no field was
        // found.
        if (next < own.fields.size() && in.isNext(own.fields[next].jsonKey)) {  // mostly: the order of the description
            field = &own.fields[next++];
        } else {
            key = in.key();
            field = own.findJson(key, next);
        }
        if (field && field->readFromJson && field->canBeSet()) {
            if (!field->property) {
                // Read in place, so members missing from the JSON keep the values they had.
                in.value(*field->jsonType, field->at(value));
            } else if (!in.null()) {
                // The getter's value is the starting point, so a record given in part keeps its
                // other members; then the setter runs once. A null leaves the property alone and
                // calls no setter.
                field->change(value, [&](void* place) { in.value(*field->jsonType, place); });
            }
            continue;
        }
        // Only unknown names fail. A known field that isn't read from JSON is skipped quietly, and
        // so are the type names that writeMembers puts in.
        if (!field && in.settings().failOnUnknownMembers && key != "$type" && !(own.family && key == "type")) {
            std::string choices;
            for (const Field& known : own.fields) (choices += ' ') += known.jsonName();
            in.fail("there is no such member; there are:" + choices);
        }
        in.skip();
    }
    // Runs after the closing bracket, when all members have their values. Steps of a base come
    // first if the description names the base first.
    for (const Operation& after : own.afterRead) after.call(value);
}

void TypeInfo::write(const void* value, JsonWriter& out) const {
    const TypeMembers& own = members();
    if (own.jsonForm) return own.jsonForm->write(value, out);
    writeMembers(value, out, out.settings().typeNames == TypeNames::always);
}

void TypeInfo::writeMembers(const void* value, JsonWriter& out, bool withTypeName) const {
    const TypeMembers& own = members();
    const bool writeNulls = out.settings().writeNulls;
    out.open('{');
    if (withTypeName && !own.fullName.empty()) {
        out.member("\"$type\":");
        out.text(own.fullName);
    }
    if (own.family && out.settings().families) {
        out.member("\"type\":");
        out.text(own.variantName);
    }
    for (const Field& field : own.fields) {
        if (!field.writtenToJson) continue;
        const auto write = [&](const void* member) {
            // A converted field is judged by its original value, since ConvertedType passes
            // isEmpty on to the original type.
            if (!writeNulls && field.jsonType->isEmpty(member)) return;
            out.member(field.jsonKey);
            out.value(*field.jsonType, member);
        };
        field.property ? field.look(value, write) : write(field.at(value));
    }
    out.close('}');
}

// ---- copies and comparisons ----

void TypeInfo::copy(void* to, const void* from, const Copier& copier) const {
    const TypeMembers& own = members();
    // Types shown as another type are copied by plain assignment; their fields are not visited.
    if (own.assign) return own.assign(to, from);
    for (const Field& field : own.fields) {
        if (!field.property) {
            field.type->copy(field.at(to), field.at(from), copier);
        } else if (field.canBeSet()) {
            // The setter of `to` gets a fresh value filled from the getter of `from`; the getter
            // of `to` is not called. Properties that can't be set are left out.
            field.look(from, [&](const void* original) {
                field.property->use(*field.property, to, Property::Use::replace,
                                    [&](void* place) { field.type->copy(place, original, copier); });
            });
        }
    }
}

bool TypeInfo::same(const void* a, const void* b) const {
    const TypeMembers& own = members();
    return own.equal ? own.equal(a, b) : sameFields(*this, a, b, {});
}

// Fields named in `except` don't count. Both values are compared inside the nested calls because a
// property's value exists only during its call.
bool sameFields(const TypeInfo& type, const void* a, const void* b, std::span<const std::string_view> except) {
    for (const Field& field : type.fields()) {
        if (std::find(except.begin(), except.end(), field.name) != except.end()) continue;
        bool isSame = true;
        field.look(a, [&](const void* left) {
            field.look(b, [&](const void* right) { isSame = field.type->same(left, right); });
        });
        if (!isSame) return false;
    }
    return true;
}

// ---- operations ----

bool isConvertible(const ValueType& from, const ValueType& to) {
    // What may be given where another type is wanted: integers, reals and enums for numbers or
    // text, but only integers for another enum. Any reference passes for any other here;
    // convertArgument checks the class of the actual object.
    if (&from == &to) return true;
    const auto isNumber = [](ValueKind kind) { return kind == ValueKind::integer || kind == ValueKind::real; };
    const bool isNumeric = isNumber(from.kind) || from.kind == ValueKind::enumeration;
    if (to.kind == ValueKind::enumeration) return from.kind == ValueKind::integer;
    if (from.kind == ValueKind::reference) return to.kind == ValueKind::reference;
    return isNumeric && (isNumber(to.kind) || to.kind == ValueKind::text);
}

// Fills `value`, which must already be an object of type `to`, or throws with the operation's name
// and the reason.
void convertArgument(const Operation& operation, const Argument& from, const ValueType& to, void* value) {
    const std::string name(operation.name);
    if (!from.type) throw Exception(name + " takes " + to.title() + ", but nothing was given");
    if (!isConvertible(*from.type, to)) {
        throw Exception(name + " takes " + to.title() + ", but was given " + from.type->title());
    }
    if (to.kind == ValueKind::reference) {
        // References are passed as objects, not through JSON; `set` refuses an object of the wrong
        // class.
        Owner* const object = static_cast<const ReferenceType*>(from.type)->get(from.value);
        if (static_cast<const ReferenceType&>(to).set(value, object)) return;
        throw Exception(name + " takes " + to.title() + ", but was given an object of another class");
    }
    // Enums go as their numbers, so that a numeric target can read them.
    static constinit const JsonSettings numbers{.enumsAsNames = false};
    if (from.type->kind == ValueKind::real && to.kind == ValueKind::integer) {
        double number = 0;
        readJson(valueType<double>(), &number, writeJson(*from.type, from.value, numbers), numbers, name);
        // Rounds to the nearest whole number instead of cutting off: 2.6 becomes 3. In the default
        // rounding mode halves go to the even neighbour, so 2.5 becomes 2 and 3.5 becomes 4.
        number = std::nearbyint(number);
        return readJson(to, value, writeJson(valueType<double>(), &number, numbers), numbers, name);
    }
    // A text target gets the value as the standard settings write it, so the numeric form of enums
    // is not forced there.
    readJson(to, value,
             writeJson(*from.type, from.value, to.kind == ValueKind::text ? JsonSettings::standard : numbers), numbers,
             name);
}
