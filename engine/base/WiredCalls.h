// The operations that a template or an animation clip wired to an event, in the order of its file.
// Every `Event` holds one; the calls are made through type descriptions, in engine/types/WiredCalls.cpp.
#pragma once
#include <memory>
#include <string_view>
#include <vector>

class Copier;
class Owner;
class TemplateValues;
class ValueType;
struct WiredCall;

class WiredCalls {
public:
    bool empty() const { return !calls; }
    // Calls whose target is gone are left out. `firstArgument` is the event's, or null.
    void call(const void* firstArgument) const;

    // Wires an operation of the target as templates write it: "close", "setActive(true)"; or a field: "color = danger".
    // Without brackets the operation receives the event's own first argument, of type `eventArgument`, if it takes one.
    // Throws an Exception with the choices if there is no such operation or the value doesn't fit.
    void add(Owner& target, std::string_view operation, const ValueType* eventArgument, const TemplateValues& values);
    void clear() { calls.reset(); }
    // Calls to objects that are copied too go to their copies.
    void copyFrom(const WiredCalls& other, const Copier& copier);

private:
    void append(WiredCall call);

    std::shared_ptr<const std::vector<WiredCall>> calls;  // shared, since a call may change the list that it stands in
};
