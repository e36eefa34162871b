// Writes down which events components raise, in order: most screens are tested by this trace.
#pragma once
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/base/Ref.h"
#include "engine/scene/Component.h"

struct Field;

class EventRecorder {
public:
    EventRecorder() = default;
    ~EventRecorder() { stop(); }
    EventRecorder(const EventRecorder&) = delete;
    EventRecorder& operator=(const EventRecorder&) = delete;

    // One at a time. Events count that a type description names.
    void start();
    void stop();
    // "Join.onClick", "Chests.onCount(3)"
    std::vector<std::string> take() { return std::exchange(lines, {}); }

private:
    struct Source {
        Ref<Component> component;
        const Field* field = nullptr;
    };
    static void watch(const void* event, const void* argument);
    void record(const void* event, const void* argument);
    Source find(const void* event) const;

    std::unordered_map<const void*, Source> known;
    std::vector<std::string> lines;
};
