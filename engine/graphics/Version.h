// Tells contents apart: each change of anything that is drawn gets a number that nothing else has. From any thread.
#pragma once
#include <atomic>

inline unsigned nextVersion() {
    static std::atomic<unsigned> last = 0;
    return ++last;
}
