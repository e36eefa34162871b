// What tests of scenes, screens and services start from: the application without a window. A test fails when something
// failed that it didn't take with `headless.takeFailures()`, and when destroyed objects are still held at its end.
#pragma once
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/app/Headless.h"
#include "engine/scene/Object.h"

class HeadlessTest : public testing::Test {
protected:
    explicit HeadlessTest(const HeadlessSettings& settings = {}) : headless(settings) {}
    void TearDown() override;

    void frames(int count = 1) { headless.frames(count); }
    // Active objects by name or by a path such as "/UI/Panel"; throws when there is none.
    Object& find(std::string_view nameOrPath) const;
    template<class T>
    T& find(std::string_view nameOrPath) const;
    // Puts an object into the scene that is written like a template.
    Object& make(std::string_view templateText);

    Headless headless;
};

[[noreturn]] void failWithoutComponent(const Object& object);

template<class T>
T& HeadlessTest::find(std::string_view nameOrPath) const {
    Object& object = find(nameOrPath);
    if (T* const component = object.getComponent<T>()) return *component;
    failWithoutComponent(object);
}
