/*
 * Looks through an object's components, in their order, for the first event field with the given
 * name and raises it in place through the type descriptions. The names it passes on the way are
 * gathered for the message when nothing matches.
 */
#include "engine/scene/Fire.h"

#include "engine/base/Exception.h"
#include "engine/types/TypeDescription.h"

void fire(Object& object, std::string_view event, const Argument& argument) {
    std::string events;
    for (const auto& part : object.components())
        for (const Field& field : typeOf(*part).fields()) {
            if (field.type->kind != ValueKind::event) continue;
            if (field.name != event) {
                (events += ' ') += field.name;
                continue;
            }
            const auto& type = static_cast<const EventType&>(*field.type);
            if (argument.type && argument.type != type.argument)
                throw Exception(std::string(event) + " hands on " +
                                (type.argument ? type.argument->title() : "nothing") + ", not " +
                                argument.type->title());
            // The cast yields the address of the most derived object, the one that typeOf
            // described.
            return field.change(dynamic_cast<void*>(part.get()),
                                [&](void* place) { type.raise(place, argument.value); });
        }
    throw Exception("\"" + object.name + "\" has no event " + std::string(event) + "; it has:" + events);
}
