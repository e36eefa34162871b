/*
 * Makes, hands over and deletes the driver's objects. Letting go of one only puts its name, kind
 * and context into a locked list; collectGpuObjects later deletes those of the current context and
 * forgets the rest. Each new context gets a higher number, so a name left over from a lost context
 * can't delete a newer object that happens to have the same name.
 */
#include "engine/graphics/GpuObject.h"

#include <atomic>
#include <epoxy/gl.h>
#include <mutex>
#include <utility>
#include <vector>

namespace {

std::atomic<int> currentContext = 0;
int contextsSoFar = 0;

struct Dropped {
    GpuKind kind;
    unsigned name;
    int context;
};
std::mutex droppedMutex;

std::vector<Dropped>& dropped() {
    static auto* const list = new std::vector<Dropped>;  // never freed: statics of other files drop theirs at exit
    return *list;
}

void deleteNow(const Dropped& object) {
    switch (object.kind) {
        case GpuKind::texture:
            glDeleteTextures(1, &object.name);
            break;
        case GpuKind::buffer:
            glDeleteBuffers(1, &object.name);
            break;
        case GpuKind::vertexArray:
            glDeleteVertexArrays(1, &object.name);
            break;
        case GpuKind::frameBuffer:
            glDeleteFramebuffers(1, &object.name);
            break;
        case GpuKind::renderBuffer:
            glDeleteRenderbuffers(1, &object.name);
            break;
        case GpuKind::program:
            glDeleteProgram(object.name);
            break;
    }
}

}  // namespace

int graphicsContext() { return currentContext; }

void beginGraphicsContext() { currentContext = ++contextsSoFar; }

// Collects first, while the number still matches; once it is 0, nothing that this context made
// counts as valid.
void endGraphicsContext() {
    collectGpuObjects();
    currentContext = 0;
}

// The swap takes the whole list in a moment, so no other thread waits at the lock while the driver
// deletes.
void collectGpuObjects() {
    std::vector<Dropped> objects;
    {
        const std::lock_guard lock(droppedMutex);
        objects.swap(dropped());
    }
    for (const Dropped& object : objects)
        if (object.context == currentContext) deleteNow(object);
}

// Drops what it held before taking over; the other is left with 0, so its destructor adds nothing
// to the list.
GpuObject& GpuObject::operator=(GpuObject&& other) noexcept {
    if (this == &other) return *this;
    release();
    number = std::exchange(other.number, 0);
    context = other.context;
    kind = other.kind;
    return *this;
}

void GpuObject::create(GpuKind newKind) {
    unsigned name = 0;
    switch (newKind) {
        case GpuKind::texture:
            glGenTextures(1, &name);
            break;
        case GpuKind::buffer:
            glGenBuffers(1, &name);
            break;
        case GpuKind::vertexArray:
            glGenVertexArrays(1, &name);
            break;
        case GpuKind::frameBuffer:
            glGenFramebuffers(1, &name);
            break;
        case GpuKind::renderBuffer:
            glGenRenderbuffers(1, &name);
            break;
        case GpuKind::program:
            name = glCreateProgram();
            break;
    }
    adopt(newKind, name);
}

void GpuObject::adopt(GpuKind newKind, unsigned name) {
    release();
    kind = newKind;
    number = name;
    context = currentContext;
}

// The exchange leaves 0 behind, so a second call does nothing.
void GpuObject::release() {
    if (number == 0) return;
    const std::lock_guard lock(droppedMutex);
    dropped().push_back({kind, std::exchange(number, 0), context});
}

bool GpuObject::isValid() const { return number != 0 && context == currentContext; }
