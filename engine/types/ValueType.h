// How the engine reads, writes, copies and compares the values of one C++ type. Every object of these classes is a
// constant, and its address says which type it is: see `valueType<T>()` in ValueTypes.h.
#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>

class JsonReader;
class JsonWriter;
class Owner;

// Says which object stands for another one in a copy: references into a copied tree point into the copy.
class Copier {
public:
    virtual Owner* counterpart(Owner* original) const { return original; }

protected:
    ~Copier() = default;
};

// A function that is only called while the call that received it runs.
template<class... A>
class CallOnce {
public:
    template<class F>
    CallOnce(F&& function)
        : function(const_cast<void*>(static_cast<const void*>(std::addressof(function)))),
          call([](void* f, A... a) { (*static_cast<std::remove_reference_t<F>*>(f))(a...); }) {}
    void operator()(A... a) const { call(function, a...); }

private:
    void* function;
    void (*call)(void*, A...);
};

enum class ValueKind {
    boolean,
    integer,
    real,
    text,
    enumeration,
    record,
    list,
    map,
    optional,
    pointer,
    reference,  // Ref<T>: a ReferenceType
    event,      // Event<A...>: an EventType
    other
};

class ValueType {
public:
    virtual void read(void* value, JsonReader& in) const = 0;
    virtual void write(const void* value, JsonWriter& out) const = 0;
    virtual void copy(void* to, const void* from, const Copier& copier) const = 0;
    virtual bool same(const void* a, const void* b) const = 0;
    // Nothing is there: such a member isn't written.
    virtual bool isEmpty(const void*) const { return false; }
    // What a person would call it, for messages: "a whole number", "a list".
    virtual std::string title() const = 0;

    const ValueKind kind;

protected:
    constexpr explicit ValueType(ValueKind kind) : kind(kind) {}
    ~ValueType() = default;
};
