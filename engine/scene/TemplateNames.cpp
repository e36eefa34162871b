/*
 * Finds what the words of a template mean: components, fields, children, assets, texts and the
 * targets of wires. TemplateNames starts paths at objectAt, which the loader overrides, and the
 * free functions go on from the object found. Lookups that return a pointer leave a miss to the
 * caller; those that return a reference throw, with a list of what is there or names that are
 * close.
 */
#include "engine/scene/TemplateNames.h"

#include <algorithm>
#include <numeric>

#include "engine/base/Log.h"
#include "engine/base/PerRun.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Template.h"
#include "engine/scene/TemplateText.h"
#include "engine/scene/Transform.h"
#include "engine/types/TypeDescription.h"

namespace {

using std::string;
using std::string_view;

// How many letters must change to make one word of the other.
int distance(string_view a, string_view b) {
    // One row of the edit table is enough: row[j] holds the cost of turning the letters of `a`
    // read so far into the first j of `b`. Buton and Button are 1 apart.
    std::vector<int> row(b.size() + 1);
    std::iota(row.begin(), row.end(), 0);
    for (std::size_t i = 0; i < a.size(); ++i) {
        int diagonal = std::exchange(row[0], static_cast<int>(i) + 1);
        for (std::size_t j = 0; j < b.size(); ++j) {
            // Setting bit 32 makes upper and lower case letters equal. `diagonal` then takes the
            // old row[j + 1] before it is overwritten, for this minimum and for the next column.
            const int changed = diagonal + ((a[i] | 32) != (b[j] | 32));
            diagonal = row[j + 1];
            row[j + 1] = std::min({changed, row[j] + 1, diagonal + 1});
        }
    }
    return row.back();
}

string childrenOf(const Object& object) {
    string all;
    for (int i = 0; i < object.childCount(); ++i) (all += ' ') += object.child(i)->name;
    return all.empty() ? " nothing" : all;
}

PerRun<TemplateTexts> texts;

}  // namespace

string suggestion(string_view name, const std::vector<string>& known) {
    std::vector<std::pair<int, string_view>> found;
    for (const string& one : known) found.emplace_back(distance(name, one), one);
    std::ranges::stable_sort(found, {}, &std::pair<int, string_view>::first);
    string all;
    // A name is offered if it is at most one letter worse than the best and no more than half the
    // length of the given name away. For Buton with Button at 1 the limit is min(2, 2) = 2. The
    // length is checked before adding, so the text can grow past 60.
    for (const auto& [letters, similar] : found)
        if (letters <= std::min<int>(static_cast<int>(name.size()) / 2, found.front().first + 1) && all.size() < 60)
            (all += all.empty() ? "" : " or ") += similar;
    return all.empty() ? "" : "; did you mean " + all + "?";
}

void setTemplateTexts(TemplateTexts given) { *texts = std::move(given); }

string componentsOf(const Object& object) {
    string all;
    for (const auto& part : object.components()) (all += ' ') += typeOf(*part).shortName();
    return all;
}

string fieldsOf(const TypeInfo& type) {
    string all;
    for (const Field& field : type.fields())
        if (field.inTemplates && field.canBeSet()) (all += ' ') += field.name;
    return all.empty() ? " none" : all;
}

const TypeInfo& componentType(string_view name) {
    const TypeInfo* const type = findType(name);
    if (type && type->isA(typeOf<Component>())) return *type;
    std::vector<string> known;
    for (const TypeInfo* const other : registeredTypes())
        if (other->isA(typeOf<Component>())) known.emplace_back(other->shortName());
    throw Exception("there is no component " + string(name) + suggestion(name, known));
}

Component* findComponent(const Object& object, const TypeInfo& type) {
    // A base type finds components derived from it, so Transform also finds a RectTransform. The
    // first living one counts.
    for (const auto& part : object.components())
        if (part->isAlive() && typeOf(*part).isA(type)) return part.get();
    return nullptr;
}

Component& componentOf(const Object& object, string_view name) {
    if (Component* const found = findComponent(object, componentType(name))) return *found;
    throw Exception(object.name + " has no " + string(name) + "; it has:" + componentsOf(object));
}

Object& childAt(Object& object, string_view path) {
    if (path.ends_with('/')) path.remove_suffix(1);  // Icon/:Image, like /:Image
    if (path.empty() || path == ".") return object;
    if (Object* const found = object.findChild(path)) return *found;
    // Only reached when the path as a whole was not found. Walks down to the first part that is
    // missing, so that for Body/Titel the message names Body and lists its children.
    Object* deepest = &object;
    while (true) {
        const std::size_t slash = path.find('/');
        Object* const next = deepest->findChild(path.substr(0, slash));
        if (!next)
            throw Exception("there is no object " + string(path.substr(0, slash)) + " in " + deepest->name +
                            ", which has:" + childrenOf(*deepest));
        deepest = next;
        path.remove_prefix(slash + 1);
    }
}

const Field* templateField(const TypeInfo& type, string_view name) {
    const Field* const field = type.findField(name);
    return field && field->inTemplates ? field : nullptr;
}

// Searches the object, its components, then each child with all below it; the first match wins. So
// text=Hello on a button can reach a Text in its child. Below the root, the objects' own fields
// and transforms are passed over, and "enabled" is not taken from a component at any depth.
FoundMember findMember(Object& object, string_view name, bool isRoot) {
    if (isRoot)
        if (const Field* const own = templateField(typeOf<Object>(), name)) return {&object, own};
    for (const auto& part : object.components()) {
        if (!isRoot && part.get() == &object.transform()) continue;  // a size is meant for the whole
        const Field* const field = templateField(typeOf(*part), name);
        if (field && name != "enabled") return {part.get(), field};
    }
    for (int i = 0; i < object.childCount(); ++i)
        if (const FoundMember found = findMember(*object.child(i), name, false); found.owner) return found;
    return {};
}

TemplatePath::TemplatePath(string_view text) {
    const std::size_t quote = text.rfind('"'), colon = text.rfind(':');
    hasComponent = colon != text.npos && (quote == text.npos || quote < colon || text.ends_with('"'));
    // Body/Title:Text gives the path Body/Title and the component Text.
    path = withoutQuotes(hasComponent ? text.substr(0, colon) : text);
    if (hasComponent) component = text.substr(colon + 1);
}

Owner* TemplateNames::reference(string_view path, const ReferenceType& wanted) const {
    const TemplatePath target(path);
    Object& object = objectAt(target.path);
    // A component named outright is the only choice. If it doesn't fit, the result is null, not an
    // exception, and the caller has to deal with it.
    if (target.hasComponent) {
        Component& component = componentOf(object, target.component);
        return wanted.accepts(component) ? &component : nullptr;
    }
    if (wanted.accepts(object)) return &object;
    for (const auto& part : object.components())
        if (wanted.accepts(*part)) return part.get();
    throw Exception(string(path) + " has no " + wanted.target.title() + "; it has:" + componentsOf(object));
}

std::shared_ptr<void> TemplateNames::asset(string_view path, const TypeInfo& type) const {
    if (std::shared_ptr<void> found = resources().load(type, path)) return found;
    throw Exception("there is no " + type.title() + " \"" + string(path) + '"' +
                    suggestion(path, resources().list(type)));
}

string templateText(string_view key) {
    // Without a function the key is given back silently; a warning comes only when there is one
    // and it has no text for the key.
    if (!*texts) return string(key);
    if (auto found = (*texts)(key)) return *std::move(found);
    logWarning("There is no text for @" + string(key));
    return string(key);
}

string TemplateNames::text(string_view key) const { return templateText(key); }

Component* TemplateNames::componentCalled(string_view name, const Object& here) const {
    const TypeInfo* const type = findType(name);
    // An object of that name goes before the component.
    if (!type || hasObject(name)) return nullptr;
    return findComponent(here, *type);
}

// Asks by trying: the exception of objectAt is the answer "no", also in a record, where no object
// can be reached.
bool TemplateNames::hasObject(string_view path) const try {
    objectAt(path);
    return true;
} catch (const Exception&) {
    return false;
}

TemplateNames::OperationTarget TemplateNames::operationTarget(string_view text, Object& here, Owner& self) const {
    // A quoted name may hold blanks or brackets, so the search for the end of the head begins at
    // its closing quote.
    const std::size_t afterName = text.starts_with('"') ? text.find('"', 1) : 0;
    const string_view head = text.substr(0, text.find_first_of("( =", afterName));
    // Looked for only in the head, so that dots in an argument don't count: Light.dim(0.5) gives
    // the head Light.dim, the operation dim(0.5) and the name dim.
    const std::size_t dot = head.rfind('.');
    const string_view operation = text.substr(dot == head.npos ? 0 : dot + 1);
    const string_view name = operation.substr(0, operation.find_first_of("( ="));

    std::vector<Owner*> candidates;
    Object* object = &here;
    // Without a dot the owner of the event is asked first, then its object and all components
    // there. A named component is the only candidate; a named object stands for itself and its
    // components.
    if (dot == head.npos) {
        candidates.push_back(&self);
    } else {
        const TemplatePath target(head.substr(0, dot));
        if (Component* const own = target.hasComponent ? nullptr : componentCalled(target.path, here)) {
            candidates.push_back(own);
        } else {
            if (!target.path.empty()) object = &objectAt(target.path);
            if (target.hasComponent) candidates.push_back(&componentOf(*object, target.component));
        }
    }
    if (candidates.empty() || dot == head.npos) {
        candidates.push_back(object);
        for (const auto& part : object->components()) candidates.push_back(part.get());
    }
    const auto found =
        std::ranges::find_if(candidates, [&](Owner* owner) { return typeOf(*owner).findOperation(name); });
    if (found != candidates.end()) {
        // Its result isn't used, so a component can refuse a wire only by throwing, which happens
        // during loading.
        if (const auto* const checks = dynamic_cast<const ChecksWires*>(*found)) checks->checkWire(operation);
        return {*found, operation};
    }
    // Only when no candidate has such an operation may the name be a field, as in Door.isOpen =
    // true.
    for (Owner* const owner : candidates)
        if (templateField(typeOf(*owner), name)) return {owner, operation};
    string all;
    for (const Owner* const owner : candidates)
        for (const Operation& known : typeOf(*owner).operations()) {
            const string one = ' ' + string(known.name);
            // The owner can be among the candidates twice, and components can share operations.
            // Blanks on both sides keep open from being taken for a part of openAll.
            if ((all + ' ').find(one + ' ') == string::npos) all += one;
        }
    throw Exception(object->name + " has no operation " + string(name) + "; it has:" + all);
}
