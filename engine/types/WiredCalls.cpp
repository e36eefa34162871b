/*
 * Parses texts such as "color = danger" or "show(3)" into wired calls on a target object and runs
 * them when an event is raised. add() looks the name up in the target's type description, reads a
 * constant if one is written, and refuses whatever can't work with the event's argument, so
 * mistakes show at wiring time and not when the event comes. The list is shared and is replaced
 * whole by append() and copyFrom() instead of being changed, so call() can walk its own snapshot
 * while a wired call adds others.
 */
#include "engine/base/WiredCalls.h"

#include "engine/base/Exception.h"
#include "engine/base/Ref.h"
#include "engine/types/FieldValue.h"
#include "engine/types/TemplateValues.h"
#include "engine/types/TypeDescription.h"

struct WiredCall {
    Ref<Owner> target;
    const Operation* operation;
    std::shared_ptr<const void> constant;  // of the operation's argument type, or the field's
    const ValueType* eventArgument;
    const Field* field = nullptr;  // set in place of calling an operation
};

namespace {

// With a constant, an operation fits as soon as it takes an argument; whether the text can be read
// as that argument is found out by trying. Without one, an operation that takes nothing fits any
// event, and one that takes something needs an event argument that converts to it.
bool fits(const Operation& operation, std::string_view name, bool hasConstant, const ValueType* eventArgument) {
    if (operation.name != name) return false;
    if (hasConstant) return operation.argument;
    return !operation.argument || (eventArgument && isConvertible(*eventArgument, *operation.argument));
}

std::string takes(const Operation& operation) {
    return std::string(operation.name) + (operation.argument ? "(" + operation.argument->title() + ")" : "");
}

// "color = danger", or "color" alone for the event's own value.
WiredCall fieldWire(Owner& target, const Field& named, std::string_view text, const ValueType* eventArgument,
                    const TemplateValues& values) {
    // For "color = danger" the search starts at 5, behind the name, and stops at 8, which leaves
    // "danger". For "color" alone it finds nothing, and the minimum turns that into the end of the
    // text, so the value is empty.
    std::string_view value = text.substr(std::min(text.find_first_not_of(" =", named.name.size()), text.size()));
    const Field* field = &named;
    // A value that names a key goes to the field's companion for keys, without its leading mark.
    // Messages below still use the name as it was written.
    if (const Field* const key = typeOf(target).keyFieldFor(named, value)) {
        values.text(value = value.substr(1));  // tells of a key without words
        field = key;
    }
    const std::string name(named.name);
    if (!field->canBeSet() || !field->makeValue) throw Exception(name + " can't be set");
    WiredCall wire{Ref<Owner>(&target), nullptr, nullptr, eventArgument, field};
    if (value.empty()) {
        // The types must be the very same, with no conversion as for operations, because call()
        // hands the event's value to setField() as it is.
        if (eventArgument == field->type) return wire;
        throw Exception("this event doesn't hand on " + field->type->title() + ": write  " + name + " = value");
    }
    const std::shared_ptr<void> constant = field->makeValue();
    // The reader must use up the whole value; a rest it doesn't understand makes the wiring fail.
    if (readTemplateValue(*field->jsonType, constant.get(), value, values) != value.size())
        throw Exception(name + " can't take " + std::string(value));
    wire.constant = constant;
    return wire;
}

}  // namespace

void WiredCalls::call(const void* firstArgument) const {
    // This copy of the pointer keeps the list alive and unchanged, even if a wired call replaces
    // it meanwhile.
    const auto now = calls;
    if (!now) return;
    for (const WiredCall& wired : *now) {
        Owner* const target = wired.target.get();
        if (!target) continue;
        if (wired.field) {
            // Without a constant the event's own value is set; if the event has none either, the
            // field stays as it is.
            if (const void* const value = wired.constant ? wired.constant.get() : firstArgument)
                setField(*wired.field, dynamic_cast<void*>(target), value);
            continue;
        }
        // Stays empty when there is neither a constant nor an event value.
        Argument argument;
        if (wired.constant) {
            argument = {wired.operation->argument, wired.constant.get()};
        } else if (firstArgument) {
            argument = {wired.eventArgument, firstArgument};
        }
        wired.operation->call(dynamic_cast<void*>(target), argument);
    }
}

void WiredCalls::add(Owner& target, std::string_view text, const ValueType* eventArgument,
                     const TemplateValues& values) {
    const std::string_view first = text.substr(0, text.find_first_of("( ="));
    const bool isAssignment = text.substr(first.size()).starts_with(' ') || text.substr(first.size()).starts_with('=');
    // "color = x" goes to the field even if an operation has the same name; a bare "color" goes to
    // the field only if no operation is called so.
    if (const Field* const field = typeOf(target).findField(first);
        field && (isAssignment || !typeOf(target).findOperation(first)))
        return append(fieldWire(target, *field, text, eventArgument, values));

    const std::size_t bracket = std::min(text.find('('), text.size());
    const std::string_view name = text.substr(0, bracket);
    const bool hasBrackets = bracket < text.size();
    if (hasBrackets && !text.ends_with(')')) throw Exception("a ) is missing: " + std::string(text));
    // In "show(3)" the bracket is at 4 and the size is 7, so one character is taken from 5 on. The
    // check for the closing bracket above keeps this length from going below zero.
    const std::string_view constant = hasBrackets ? text.substr(bracket + 1, text.size() - bracket - 2) : "";
    const bool hasConstant = constant.find_first_not_of(' ') != std::string_view::npos;

    const TypeInfo& type = typeOf(target);
    WiredCall added{Ref<Owner>(&target), nullptr, nullptr, eventArgument};
    // Remembers why the last overload refused the text; it is thrown only if no overload could
    // read it.
    std::exception_ptr unreadable;
    if (hasConstant) {  // the last overload that can read it: a class hides its base's operations
        for (const Operation& operation : type.operations()) {
            if (!fits(operation, name, true, nullptr)) continue;
            try {
                const std::shared_ptr<void> value = operation.makeArgument();
                const std::size_t length = readTemplateValue(*operation.argument, value.get(), constant, values);
                // Only blanks may follow what was read. The exception lands in the catch below, so
                // the next overload still gets its turn.
                if (constant.find_first_not_of(' ', length) != std::string_view::npos) {
                    throw Exception(takes(operation) + " can't take " + std::string(constant));
                }
                added.operation = &operation;
                added.constant = value;
            } catch (const Exception&) {
                unreadable = std::current_exception();
            }
        }
        if (!added.operation && unreadable) std::rethrow_exception(unreadable);
    } else if (const Operation* found = type.findOperation(name, hasBrackets ? nullptr : eventArgument)) {
        if (fits(*found, name, false, hasBrackets ? nullptr : eventArgument)) added.operation = found;
    }
    if (!added.operation) {
        std::string choices;
        for (const Operation& operation : type.operations()) (choices += ' ') += takes(operation);
        throw Exception(type.title() + " has no operation " + std::string(text) + " for this event; it has:" + choices);
    }
    append(std::move(added));
}

// Builds a longer copy and swaps it in; a call() under way goes on with the old list.
void WiredCalls::append(WiredCall call) {
    auto next = calls ? std::make_shared<std::vector<WiredCall>>(*calls) : std::make_shared<std::vector<WiredCall>>();
    next->push_back(std::move(call));
    calls = std::move(next);
}

void WiredCalls::copyFrom(const WiredCalls& other, const Copier& copier) {
    if (!other.calls) return calls.reset();
    auto copies = std::make_shared<std::vector<WiredCall>>(*other.calls);
    for (WiredCall& wired : *copies) {
        // The copied wire points to the target's counterpart; a target that is gone stays gone.
        if (Owner* const target = wired.target.get()) wired.target = copier.counterpart(target);
        const ValueType* const type = wired.field ? wired.field->type : wired.operation->argument;
        // Kinds ordered before record stay shared between both lists, as constants aren't changed
        // after wiring. The test for a constant comes first because the type may be null without
        // one.
        if (!wired.constant || type->kind < ValueKind::record) continue;
        // it may hold references
        const std::shared_ptr<void> constant = wired.field ? wired.field->makeValue() : wired.operation->makeArgument();
        type->copy(constant.get(), wired.constant.get(), copier);
        wired.constant = constant;
    }
    calls = std::move(copies);
}
