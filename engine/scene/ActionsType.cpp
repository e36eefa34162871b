/*
 * Reads the calls of an `Actions` from a template, resolving each text to an owner and an
 * operation right away. Writing puts out only null, while copying hands the calls on with the
 * copier.
 */
#include "engine/scene/ActionsType.h"

#include "engine/scene/TemplateNames.h"
#include "engine/types/JsonReader.h"
#include "engine/types/JsonWriter.h"

void ActionsType::read(void* actions, JsonReader& in) const {
    // Null for other sources; the calls below can't be resolved without these names.
    const auto* const names = dynamic_cast<const TemplateNames*>(in.templates());
    if (!names) in.fail("calls are written in templates only");
    WiredCalls& calls = static_cast<Actions*>(actions)->calls;
    // What is read replaces earlier calls rather than adding to them.
    calls.clear();
    const auto readCall = [&] {
        const std::string text(in.text());
        Object& here = names->objectAt(".");
        const auto target = names->operationTarget(text, here, here);
        calls.add(*target.owner, target.operation, nullptr, *names);
    };
    if (in.peek() != '[') return readCall();
    for (bool more = in.open('['); more; more = in.another(']')) readCall();
}

void ActionsType::write(const void*, JsonWriter& out) const { out.null(); }

void ActionsType::copy(void* to, const void* from, const Copier& copier) const {
    static_cast<Actions*>(to)->calls.copyFrom(static_cast<const Actions*>(from)->calls, copier);
}
