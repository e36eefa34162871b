#include "engine/base/Ref.h"

#include "engine/base/Exception.h"

void throwDeadReference() { throw Exception("A reference was used whose target is gone or was never set"); }
void throwNotAnOwner() { throw Exception("Only owners and the interfaces that they implement can be referred to"); }
