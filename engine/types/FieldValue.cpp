/*
 * Copies a field's value into storage of its own and back, through the field's look and change,
 * with a Copier that overrides nothing.
 */
#include "engine/types/FieldValue.h"

#include "engine/types/TypeInfo.h"

static const struct : Copier {
} withSameReferences;

std::shared_ptr<void> copyOfField(const Field& field, const void* self) {
    std::shared_ptr<void> copy = field.makeValue();
    field.look(self, [&](const void* value) { field.type->copy(copy.get(), value, withSameReferences); });
    return copy;
}

void setField(const Field& field, void* self, const void* value) {
    field.change(self, [&](void* to) { field.type->copy(to, value, withSameReferences); });
}
