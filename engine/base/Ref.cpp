/*
 * Holds the throwing ends of the checks in `Ref`, so that its header doesn't need `Exception.h`.
 */
#include "engine/base/Ref.h"

#include "engine/base/Exception.h"

void throwDeadReference(bool wasSet) {
    throw Exception(wasSet ? "A reference was used whose target is gone" : "A reference was used that was never set");
}
void throwNotAnOwner() { throw Exception("Only owners and the interfaces that they implement can be referred to"); }
