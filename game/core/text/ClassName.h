// The names of classes as people write them: for objects of the scene and for messages.
#pragma once
#include <string>
#include <typeinfo>

std::string fullClassName(const std::type_info& type);   // "outer.Name"
std::string shortClassName(const std::type_info& type);  // "Name"
