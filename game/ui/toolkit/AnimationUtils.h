#pragma once
#include <string>

class Object;

namespace AnimationUtils {

// Where an object stands, for the developer console: its scene, then its path. Empty for none.
std::string getOwnerString(const Object* object);

}  // namespace AnimationUtils
