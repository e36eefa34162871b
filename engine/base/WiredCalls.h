// The operations that a template wired to an event.
#pragma once

class WiredCalls {
public:
    bool empty() const { return true; }
    void call(const void* /*firstArgument*/) const {}
};
