/*
 * Turns raised events into lines of text. While a recorder is started, the global watcher passes
 * on each event's address; the recorder finds the component and field at that address, remembers
 * them, and writes name and argument.
 */
#include "engine/scene/EventRecorder.h"

#include "engine/scene/Scene.h"
#include "engine/types/Json.h"
#include "engine/types/TypeDescription.h"

namespace {
EventRecorder* recording = nullptr;
}

void EventRecorder::start() {
    recording = this;
    eventWatcher = &watch;
}

void EventRecorder::stop() {
    // A recorder that isn't the current one must not switch off another, not even from its
    // destructor.
    if (recording != this) return;
    recording = nullptr;
    eventWatcher = nullptr;
}

void EventRecorder::watch(const void* event, const void* argument) { recording->record(event, argument); }

void EventRecorder::record(const void* event, const void* argument) {
    Source& source = known[event];
    // Events that no field matches are searched for again each time they are raised.
    if (!source.component) source = find(event);
    if (!source.component) return;
    std::string line = source.component->object().name + '.' + std::string(source.field->name);
    const auto& type = static_cast<const EventType&>(*source.field->type);
    if (argument) line += '(' + writeJson(*type.argument, argument, JsonSettings::standard) + ')';
    lines.push_back(std::move(line));
}

EventRecorder::Source EventRecorder::find(const void* event) const {
    for (Component* const component : findAll<Component>(true))
        for (const Field& field : typeOf(*component).fields())
            if (field.type->kind == ValueKind::event && !field.property &&
                field.at(dynamic_cast<const void*>(component)) == event)
                return {component, &field};
    return {};
}
