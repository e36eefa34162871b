// Field values of any type, to be kept and given back. References go on leading to the same object.
#pragma once
#include <memory>

struct Field;

std::shared_ptr<void> copyOfField(const Field& field, const void* self);  // not of an event
void setField(const Field& field, void* self, const void* value);
