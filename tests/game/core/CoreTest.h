// What tests of managers start from.
#pragma once
#include "engine/async/Clock.h"
#include "engine/scene/Scene.h"
#include "tests/support/HeadlessTest.h"

class CoreTest : public HeadlessTest {
protected:
    // Every call makes an object of its own, so two components added in a row do not share one.
    template<class T>
    T& add() {
        return createObject("manager")->addComponent<T>();
    }
    bool logged(const std::string& part) const {
        const auto log = headless.log();
        return std::ranges::any_of(log, [&](const auto& line) { return line.text.find(part) != std::string::npos; });
    }
    // Empties the trace as it hands it over, so a check sees just what came since the last one.
    std::string takeTrace() { return std::exchange(trace, {}); }

    std::string trace;
};
