// The described fields of what moves.
#include "engine/base/TypeDescription.h"
#include "engine/motion/Path.h"

void Path::describe(TypeDescription<Path>& type) {
    type.property("points", &Path::points, &Path::setPoints).property("looped", &Path::isLooped, &Path::setLooped);
}
