// A component that knows more about the values of its operations than their types tell.
#pragma once
#include <string_view>

class ChecksWires {
public:
    // Throws for a call that can't work, written as in its file: "setTrigger(open)".
    virtual void checkWire(std::string_view call) const = 0;

protected:
    ~ChecksWires() = default;
};
