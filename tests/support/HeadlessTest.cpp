/*
 * Ends the application after each test and turns what it left behind into test failures, and looks
 * up or makes objects for the test's body.
 */
#include "tests/support/HeadlessTest.h"

#include "engine/base/Exception.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

void HeadlessTest::TearDown() {
    // Ending comes before the failures are taken, so those recorded while it ends are reported
    // too.
    for (const std::string& name : headless.end())
        ADD_FAILURE() << "\"" << name << "\" was destroyed and is still held by somebody";
    for (const Headless::Failure& failure : headless.takeFailures())
        ADD_FAILURE() << failure.where << ": " << describeFailure(failure.exception);
    // Also true for an expectation that failed earlier in the test's body.
    if (!HasFailure()) return;
    std::puts("The log of this test:");
    for (const Headless::Line& line : headless.log()) std::puts(line.text.c_str());
}

Object& HeadlessTest::find(std::string_view nameOrPath) const {
    if (Object* const found = findObject(nameOrPath)) return *found;
    throw Exception("there is no active object " + std::string(nameOrPath));
}

Object& HeadlessTest::make(std::string_view templateText) { return *instantiate(Template::fromText(templateText)); }

// `find<T>()` has no return after this call, so it must throw in every case.
void failWithoutComponent(const Object& object) { throw Exception("\"" + object.name + "\" has no such component"); }
