// A running application without a window, driven frame by frame, and what it logged.
#pragma once
#include <gmock/gmock.h>

#include "engine/app/Application.h"
#include "engine/base/Log.h"
#include "engine/scene/Scene.h"

class CoreTest : public testing::Test {
protected:
    void frames(int count = 1, float seconds = 1.f / 64) {
        for (int i = 0; i < count; ++i) gameFrame().run(seconds);
    }
    template<class T>
    T& add() {
        return createObject("manager")->addComponent<T>();
    }
    bool logged(const std::string& part) const {
        return std::ranges::any_of(log, [&](const std::string& line) { return line.find(part) != std::string::npos; });
    }
    std::string takeTrace() { return std::exchange(trace, {}); }

    std::vector<std::string> log;
    const LogSink sink{[this](LogLevel, const std::string& line) { log.push_back(line); }};
    std::shared_ptr<Application> app = makeOwner<Application>();
    std::string trace;
};
